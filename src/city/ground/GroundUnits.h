#pragma once

#include <vector>

#include "ground/Ground.h"

namespace Ostra {

// What the ground asks of a unit that fights.
class IFightingUnit {
public:
  virtual ~IFightingUnit() = default;
  virtual vec3 position() const = 0;
  virtual float BlockSize() const = 0;
  virtual float FireRadius() const = 0;
  virtual Ref<IAttackable> BuildInfo() const = 0;  // none: it is no building
  virtual vec2 GetNextPos() const = 0;             // x and z of where it will stand next
};

// Units on the ground: how many stand where, from where they attack, and where there is room. Points are those of the
// world; a vec2 holds x and z.
struct GroundUnits {
  static void GridInfoChangeCount(int32_t gx, int32_t gy, int32_t tV, int32_t miniX = 0, int32_t miniY = 0);
  static int32_t GetGridCharCount(int32_t gx, int32_t gy);  // 100 outside the grid
  // The free cell in reach of the target that is nearest to the attacker.
  static vec2 GetAttackPoint(const IFightingUnit& baseObj, const IFightingUnit& trooperInfo, float gridW = 0);
  static vec2 GetRandAttackPoint(const IFightingUnit& baseObj, const IFightingUnit& trooperInfo, float gridW = 0) {
    return GetAttackPoint(baseObj, trooperInfo, gridW);
  }
  // Beside a building.
  static vec2 GetRandAttackPoint(const IAttackable& buildInfo, const IFightingUnit& trooperInfo);

  // --- Free places. `a` is 2 to look two cells away first. Draws come from the generator that is handed in.
  static vec3 FindNearPosCanPut(vec3 pos, int32_t a);
  static vec3 FindNearPosOutCityCanPut(vec3 pos, int32_t a);
  static vec3 FindPos(float x, float y, float w, float h, Random& random = service<Random>());  // zero: there is none
  static vec3 FindOutCityPos(float x, float y, float w, float h);
  static vec3 FindWalkPos(vec3 from, float dis, Random& random = service<Random>());
  static vec3 FindOutCityWalkPos(vec3 from, float dis, Random& random = service<Random>());
  // Around (1), ahead (2) or behind (3). The list is good until the next call.
  static const std::vector<MiniGridInfo*>& FindNearGrid(vec3 pos, float range, int32_t type, vec3 forward, vec3 right);
};

}  // namespace Ostra
