#pragma once

#include <cmath>

#include "match/BattleState.h"
#include "record/Record.h"

namespace Ostra {

// Returns whether the battle is being recorded or replayed.
inline bool isRecordedOrReplayed() { return battleState().isRecorded || battleState().isReplay; }

// Returns the nearest position that a record can store exactly. The height stays the same, because it isn't recorded.
inline vec3 asRecorded(vec3 place) {
  const auto nearest = [](float value) { return asRecorded(value + std::copysign(0.0005f, value)); };
  return {nearest(place.x), place.y, nearest(place.z)};
}

}  // namespace Ostra
