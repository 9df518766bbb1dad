#pragma once

#include <vector>

#include "ground/IAttackable.h"
#include "values/Geometry.h"
#include "world/Global.h"
#include "world/Random.h"

// The area that a building covers. Its inner part blocks paths. Along its border are slots for the units that belong to
// the building.
namespace Ostra::Footprint {

// The area of a building on which units can't walk, in quarter cells. It lies in the middle of the footprint and turns
// with the building.
struct UnwalkableArea {
  ivec2 corner{0}, size{0};
};
UnwalkableArea unwalkableAreaOf(const IAttackable& building);

// Returns the quarter cells along the border of an area of `width` x `length` cells. `indent` moves this border
// inwards, in quarter cells.
std::vector<ivec2> outline(int32_t width, int32_t length, int32_t indent = 0);

// Slots for the units of a building. They lie along the border of the footprint, half a cell apart. Slot 0 is at the
// corner of the first cell, and the next slots follow along x.
int32_t GetBuildUnitCount(int32_t gridW);  // returns the number of slots of a square building, plus 1
vec3 GetBuildUnitOffset(const IAttackable& building, int32_t index);
vec3 GetBuildUnitPos(const IAttackable& building, int32_t index);
// Returns the position of a random slot for a unit of the building, and sets `index` to the number of the slot. For a
// building of one cell, returns the centre of the cell and leaves `index` unchanged.
vec3 GetBuildUnitRandPos(const IAttackable& building, int32_t& index, Random& random = service<Random>());

}  // namespace Ostra::Footprint
