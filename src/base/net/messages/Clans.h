#pragma once

#include <string>

namespace Ostra {

// Whoever has no clan founds one, for "req_clan_found".
struct C2S_Clan_Found {
  std::string name;
};

}  // namespace Ostra
