#pragma once

#include <cstdint>

namespace Ostra::rules {

// The state of a hero that determines whether the player can dismiss it. The default values allow it.
struct DismissalConditions {
  int32_t level = 1, stars = 0, awakenings = 0;
  bool isLocked = false, hasSoldiers = false, hasEquipment = false;
  bool isLinedUp = false;  // the hero is in a lineup for attack, defence or the arena
};

constexpr bool canBeDismissed(const DismissalConditions& hero) {
  return hero.level == 1 && hero.stars == 0 && hero.awakenings == 0 && !hero.isLocked && !hero.hasSoldiers &&
         !hero.hasEquipment && !hero.isLinedUp;
}

}  // namespace Ostra::rules
