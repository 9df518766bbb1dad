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

// Counts the units on each cell, and finds free places. Positions are world coordinates; a vec2 holds x and z.
struct GroundUnits {
  static void GridInfoChangeCount(int32_t gx, int32_t gy, int32_t tV, int32_t miniX = 0, int32_t miniY = 0);
  static int32_t GetGridCharCount(int32_t gx, int32_t gy);  // number of units on the cell; 100 outside the grid

  // --- Attack points, for scripts. In battles, UnitPositions::attackPlace finds the place for an attack.
  // Returns the free cell that is nearest to the attacker and from which the target is in range.
  static vec2 GetAttackPoint(const IFightingUnit& baseObj, const IFightingUnit& trooperInfo, float gridW = 0);
  static vec2 GetRandAttackPoint(const IFightingUnit& baseObj, const IFightingUnit& trooperInfo, float gridW = 0) {
    return GetAttackPoint(baseObj, trooperInfo, gridW);
  }
  // Returns the free place beside a building that is nearest to the attacker.
  static vec2 GetRandAttackPoint(const IAttackable& buildInfo, const IFightingUnit& trooperInfo);

  // --- Free places.
  // Returns the cell at `pos` if it is free, else an adjacent free cell. If `a` is 2, prefers cells two steps away.
  static vec3 FindNearPosCanPut(vec3 pos, int32_t a);
  static vec3 FindNearPosOutCityCanPut(vec3 pos, int32_t a);
  // (0, 0, 0): there is no free place.
  static vec3 FindPos(float x, float y, float w, float h, Random& random = service<Random>());
  static vec3 FindOutCityPos(float x, float y, float w, float h);
  static vec3 FindWalkPos(vec3 from, float dis, Random& random = service<Random>());
  static vec3 FindOutCityWalkPos(vec3 from, float dis, Random& random = service<Random>());
  // Returns the free quarter cells around a position (`type` 1), ahead of it (2) or behind it (3). The list is valid
  // until the next call.
  static const std::vector<MiniGridInfo*>& FindNearGrid(vec3 pos, float range, int32_t type, vec3 forward, vec3 right);
};

}  // namespace Ostra
