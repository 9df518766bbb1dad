#pragma once

#include <vector>

#include "values/Geometry.h"

namespace Ostra {

// The area of an overlay that others shouldn't cover.
struct OverlayBox {
  vec2 middle, half;
  bool isFixed = false;   // doesn't move; the others move away from it
  bool isBeside = false;  // was moved above or below a fixed box
};

// If two boxes overlap, moves the earlier one away from the later one, in the direction that needs the shorter move.
// `part` is the share of that move, from 0 to 1.
void separateOverlays(std::vector<OverlayBox>& all, float part);

}  // namespace Ostra
