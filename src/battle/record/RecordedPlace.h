#pragma once

#include <cmath>

#include "match/BattleState.h"
#include "record/Record.h"

namespace Ostra {

// Somebody writes this battle down, or reads it.
inline bool isKept() { return battleState().isRecorded || battleState().IsRecording; }

// The nearest place that a record can tell: it stays the same however often it is asked. Its height isn't recorded.
inline vec3 asRecorded(vec3 place) {
  const auto nearest = [](float value) { return asRecorded(value + std::copysign(0.0005f, value)); };
  return {nearest(place.x), place.y, nearest(place.z)};
}

}  // namespace Ostra
