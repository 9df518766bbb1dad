#pragma once

#include <vector>

#include "values/Geometry.h"

namespace Ostra {

// The area of an overlay that other overlays shouldn't cover.
struct ReservedOverlayArea {
  vec2 middle, half;
  bool isFixed = false;             // never moves; overlays earlier in the list move away from it
  bool wasMovedVertically = false;  // was already moved up or down, away from an overlay with `isFixed`
};

// If two areas overlap, moves the earlier area in the list away from the later one, in the direction with the smaller
// overlap. If the earlier area `wasMovedVertically`, it only moves sideways, unless the later area `isFixed`. `part` is
// the fraction of the overlap that is removed, from 0 to 1.
void separateOverlays(std::vector<ReservedOverlayArea>& all, float part);

}  // namespace Ostra
