#pragma once

#include <string>

namespace Ostra {

struct C2S_Clan_Found {
  std::string name;
};

}  // namespace Ostra
