#pragma once

#include <vector>

#include "values/Geometry.h"

namespace Ostra {

// The area of an overlay that other overlays shouldn't cover.
struct ReservedOverlayArea {
  vec2 middle, half;
  bool isFixed = false;             // never moves; other overlays move away from this overlay
  bool wasMovedVertically = false;  // was already moved up or down, away from an overlay with `isFixed`
};

// If two boxes overlap, moves the earlier box in the list away from the later one, in the direction with the smaller
// overlap. `part` is the fraction of the overlap that is removed, from 0 to 1.
void separateOverlays(std::vector<ReservedOverlayArea>& all, float part);

}  // namespace Ostra
