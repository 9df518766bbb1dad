#pragma once

#include <vector>

#include "values/Geometry.h"

namespace Ostra {

// Something that lies over the scene and shall be read.
struct OverlayBox {
  vec2 middle, half;
  bool isFixed = false;   // the others make way
  bool isBeside = false;  // a fixed one, above or below which it came to lie
};

// Where two cover each other, the earlier one goes a part of the way off the later one: the shorter way.
void separateOverlays(std::vector<OverlayBox>& all, float part);

}  // namespace Ostra
