#pragma once

#include <cstdint>

namespace Ostra {

// The positions of the attack lineup. Higher official ranks unlock more of them.
struct HeroPosHelper {
  static constexpr int32_t HeroCount = 8;

  static int32_t GetUnlockPosCount();
  // Returns the official rank that unlocks this number of positions; 0: no rank unlocks exactly this number.
  static int32_t GetLockFeatLevel(int32_t count);
  static bool GetCoudUsePos(int32_t pos);  // whether the player can put a hero into this position
};

}  // namespace Ostra
