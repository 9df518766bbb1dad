#pragma once

#include <cstdint>

namespace Ostra {

// The places of the attack lineup, which open with the player's feats.
struct HeroPosHelper {
  static constexpr int32_t HeroCount = 8;

  static int32_t GetUnlockPosCount();
  static int32_t GetLockFeatLevel(int32_t count);  // that opens so many; 0 when none opens exactly these
  static bool GetCoudUsePos(int32_t pos);          // it is open, or somebody stands there
};

}  // namespace Ostra
