#pragma once

#include <cstdint>
#include <string>

namespace Ostra {

// One game server of the list that the account centre gives, with the base addresses of its services.
struct ServerInfo {
  int32_t Id = 0;
  std::string Name;
  std::string URL;  // user centre: the game connection's address, rank lists, payment
  std::string ClanUrl;
  std::string ChatUrl;
  std::string Url4;  // visits and battle logs
  int32_t Hot = 0;   // its label in the list

  static const ServerInfo* Current();  // the one that the player chose; none before
  static void Choose(ServerInfo server);
  static void Leave();
};

}  // namespace Ostra
