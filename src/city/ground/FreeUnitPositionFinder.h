#pragma once

#include <vector>

#include "ground/Ground.h"

namespace Ostra {

// The properties of a fighter that GetAttackPoint needs.
class IFightingUnit {
public:
  virtual ~IFightingUnit() = default;
  virtual vec3 place() const = 0;
  virtual vec3 nextPlace() const { return place(); }  // during a jump: the end of the jump
  virtual float radius() const = 0;                   // radius of the ground that the fighter covers
  virtual float range() const = 0;                    // attack range
  virtual Ref<IAttackable> building() const = 0;      // null: the fighter isn't a building
};

// Counts the units on each cell, and finds free positions. Positions are world coordinates; a vec2 holds x and z.
struct FreeUnitPositionFinder {
  // Call it when a unit reserves a place on a cell (`tV` 1) or gives it up (`tV` -1). Ignores `miniX` and `miniY`.
  static void GridInfoChangeCount(int32_t gx, int32_t gy, int32_t tV, int32_t miniX = 0, int32_t miniY = 0);
  static int32_t GetGridCharCount(int32_t gx, int32_t gy);  // GridInfo::CharCount of the cell; 100 outside the grid

  // --- Attack points. Only scripts use these functions. Battles use UnitPositions::attackPosition.

  // Returns a near position from which `trooperInfo` can hit `baseObj`. If there is none, returns a position beside the
  // target if it is a building, else the next position of the target. Ignores `gridW`.
  static vec2 GetAttackPoint(const IFightingUnit& baseObj, const IFightingUnit& trooperInfo, float gridW = 0);
  static vec2 GetRandAttackPoint(const IFightingUnit& baseObj, const IFightingUnit& trooperInfo, float gridW = 0) {
    return GetAttackPoint(baseObj, trooperInfo, gridW);
  }
  // Returns the walkable position beside the building that is nearest to `trooperInfo`. Other units can be there. If
  // there is no such position, returns the corner of the grid.
  static vec2 GetRandAttackPoint(const IAttackable& buildInfo, const IFightingUnit& trooperInfo);

  // --- Free positions.

  // If no unit is on the cell at `pos`, returns a position on this cell, even if it is an obstacle. Otherwise returns a
  // position on a free cell near it. `a` 2: first searches cells that are two cells away. If all these cells are
  // occupied, returns a position on the cell at `pos`.
  static vec3 FindNearPosCanPut(vec3 pos, int32_t a);
  static vec3 FindNearPosOutCityCanPut(vec3 pos, int32_t a);  // like FindNearPosCanPut, for the field before the city
  // Returns a position near (x, y) where a unit can stand. Searches an area of `w` x `h` cells first, and then larger
  // areas. (0, 0, 0): nothing was found, or `w` is 5 or more.
  static vec3 FindPos(float x, float y, float w, float h, Random& random = service<Random>());
  // Returns a position for a unit near (x, y) in the field before the city. This function doesn't search, because the
  // field has no obstacles. Returns (0, 0, 0) if `w` is 5.
  static vec3 FindOutCityPos(float x, float y, float w, float h);
  // Returns a random free position near `from`, as the next goal of a walk. If there is none, returns `from`.
  static vec3 FindWalkPos(vec3 from, float dis, Random& random = service<Random>());
  static vec3 FindOutCityWalkPos(vec3 from, float dis, Random& random = service<Random>());
  // Returns the free quarter cells near `pos`. `type` 1: on all sides; 2: only ahead; 3: only behind. The list is valid
  // until the next call.
  static const std::vector<MiniGridInfo*>& FindNearGrid(vec3 pos, float range, int32_t type, vec3 forward, vec3 right);
};

}  // namespace Ostra
