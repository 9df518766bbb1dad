#pragma once

#include <cstdint>

namespace Ostra::rules {

// What keeps a hero with the player: training that would be lost, or a use.
struct HeroTies {
  int32_t level = 1, stars = 0, awakenings = 0;
  bool isLocked = false, hasSoldiers = false, hasEquipment = false;
  bool isLinedUp = false;  // for attack, defence or the arena
};

constexpr bool canBeDismissed(const HeroTies& hero) {
  return hero.level == 1 && hero.stars == 0 && hero.awakenings == 0 && !hero.isLocked && !hero.hasSoldiers &&
         !hero.hasEquipment && !hero.isLinedUp;
}

}  // namespace Ostra::rules
