#pragma once

#include <string>

namespace Ostra {

// A hero in a row of the arena, as its screens get it: numbers are texts.
struct ArenaHeroData {
  std::string ID, HeroCodeName, HeroLevel, HeroStar, HeroTupoLevel;
};

}  // namespace Ostra
