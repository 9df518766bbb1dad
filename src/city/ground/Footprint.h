#pragma once

#include <vector>

#include "ground/IAttackable.h"
#include "values/Geometry.h"
#include "world/Global.h"
#include "world/Random.h"

// The places along the border of a building: where it blocks the way, and where those stand who belong to it.
namespace Ostra::Footprint {

// The body of a building: the quarters of cells that nobody walks through. It lies in the middle of the footprint, as
// the building is turned now.
struct Body {
  ivec2 corner{0}, size{0};
};
Body bodyOf(const IAttackable& building);

// The outermost quarters of cells of a body of so many cells, or those `indent` quarters further in.
std::vector<ivec2> outline(int32_t width, int32_t length, int32_t indent = 0);

// Slots, half a cell apart, from the first cell's corner along x and around. They count from 0.
int32_t GetBuildUnitCount(int32_t gridW);
vec3 GetBuildUnitOffset(const IAttackable& building, int32_t index);
vec3 GetBuildUnitPos(const IAttackable& building, int32_t index);
// Of a building of one cell the middle, and then `index` stays.
vec3 GetBuildUnitRandPos(const IAttackable& building, int32_t& index, Random& random = service<Random>());

}  // namespace Ostra::Footprint
