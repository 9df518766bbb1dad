#pragma once

#include <vector>

#include "ground/Ground.h"

namespace Ostra {

// The properties of a fighter that GetAttackPoint needs.
class IFightingUnit {
public:
  virtual ~IFightingUnit() = default;
  virtual vec3 place() const = 0;
  virtual float radius() const = 0;               // radius of the ground that the fighter covers
  virtual float range() const = 0;                // attack range
  virtual Ref<IAttackable> building() const = 0;  // null: not a building
};

// Counts the units on each cell, and finds free positions. Positions are world coordinates; a vec2 holds x and z.
struct GroundUnits {
  // Call it when a unit enters a cell (`tV` 1) or leaves it (`tV` -1). Ignores `miniX` and `miniY`.
  static void GridInfoChangeCount(int32_t gx, int32_t gy, int32_t tV, int32_t miniX = 0, int32_t miniY = 0);
  static int32_t GetGridCharCount(int32_t gx, int32_t gy);  // number of units on the cell; 100 outside the grid

  // --- Attack points, for scripts. In battles, UnitPositions::attackPosition finds the position for an attack.
  // Returns the free cell that is nearest to the attacker and from which the target is in range.
  static vec2 GetAttackPoint(const IFightingUnit& baseObj, const IFightingUnit& trooperInfo, float gridW = 0);
  static vec2 GetRandAttackPoint(const IFightingUnit& baseObj, const IFightingUnit& trooperInfo, float gridW = 0) {
    return GetAttackPoint(baseObj, trooperInfo, gridW);
  }
  // Returns the free position beside a building that is nearest to the attacker.
  static vec2 GetRandAttackPoint(const IAttackable& buildInfo, const IFightingUnit& trooperInfo);

  // --- Free positions. Returns a position on the cell at `pos`. If units are on that cell, returns a position on a
  // free cell beside it. `a` 2: first tries the cells at a distance of 2. If all these cells are occupied, returns a
  // position on the first cell anyway.
  static vec3 FindNearPosCanPut(vec3 pos, int32_t a);
  static vec3 FindNearPosOutCityCanPut(vec3 pos, int32_t a);  // the same in the field before the city
  // Searches an area of `w` x `h` cells around (x, y) for a free cell or a building, and then larger areas. At a
  // building, returns a slot of its footprint. (0, 0, 0): nothing was found.
  static vec3 FindPos(float x, float y, float w, float h, Random& random = service<Random>());
  // The same in the field before the city, which has no obstacles. `w` 5: returns (0, 0, 0).
  static vec3 FindOutCityPos(float x, float y, float w, float h);
  // Returns a random free position near `from`, as the next goal of a walk. If there is none, returns `from`.
  static vec3 FindWalkPos(vec3 from, float dis, Random& random = service<Random>());
  static vec3 FindOutCityWalkPos(vec3 from, float dis, Random& random = service<Random>());
  // Returns the free quarter cells around a position (`type` 1), ahead of it (2) or behind it (3). The list is valid
  // until the next call.
  static const std::vector<MiniGridInfo*>& FindNearGrid(vec3 pos, float range, int32_t type, vec3 forward, vec3 right);
};

}  // namespace Ostra
