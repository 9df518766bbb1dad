#pragma once

#include <string>

namespace Ostra {

// Founds a clan, for the price "req_clan_found". Only for players without a clan.
struct C2S_Clan_Found {
  std::string name;
};

}  // namespace Ostra
