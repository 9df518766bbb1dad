#pragma once

#include <string>

namespace Ostra {

// A hero of an arena player, as the screens of the arena need it. All values are texts.
struct ArenaHeroData {
  std::string ID, HeroCodeName, HeroLevel, HeroStar, HeroTupoLevel;
};

}  // namespace Ostra
