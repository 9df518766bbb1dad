#pragma once

#include "values/Geometry.h"

namespace Ostra {

// Where content stands in a larger area.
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

// The share of the free room that lies left of the content, and that above it.
inline vec2 roomBefore(Alignment alignment) {
  const int place = static_cast<int>(alignment);
  return vec2(place % 3, place / 3) / 2.0f;
}

}  // namespace Ostra
