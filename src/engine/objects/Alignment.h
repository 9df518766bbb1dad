#pragma once

#include "values/Geometry.h"

namespace Ostra {

// The position of content in a larger area.
enum class Alignment {
  UpperLeft,
  UpperCenter,
  UpperRight,
  MiddleLeft,
  MiddleCenter,
  MiddleRight,
  LowerLeft,
  LowerCenter,
  LowerRight
};

// Returns which fractions of the free space lie to the left of the content and above it.
inline vec2 roomBefore(Alignment alignment) {
  const int place = static_cast<int>(alignment);
  return vec2(place % 3, place / 3) / 2.0f;
}

}  // namespace Ostra
