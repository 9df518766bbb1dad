#pragma once

#include <cstdint>
#include <string>

namespace Ostra {

// A game server from the account centre's list, with the base addresses of its services.
struct ServerInfo {
  int32_t Id = 0;
  std::string Name;
  std::string URL;  // address of the user centre, which is used for the game login, rankings and payment
  std::string ClanUrl;
  std::string ChatUrl;
  std::string Url4;  // address for visits and battle logs
  int32_t Hot = 0;   // 10 to 19: recommended; 20 to 29: new; last digit 1: full

  static const ServerInfo* Current();  // the chosen server; null: none is chosen
  static void Choose(ServerInfo server);
  static void Leave();  // forgets the chosen server
};

}  // namespace Ostra
