#pragma once

#include <memory>

#include "abilities/Unit.h"

namespace Ostra::GameLib {

enum class AreaType : int32_t { Cirlcle, FanShaped, Line, Ring, SingleUnit };

// An area in which a skill can be aimed, or in which it hits units. Distances are measured on the ground, from
// `Position` to the edge of a unit. LineArea measures to the unit's centre.
struct Area {
  static constexpr const char* kExpected = "an area";

  explicit Area(GameLib::AreaType type) : AreaType(type) {}
  virtual ~Area() = default;

  const GameLib::AreaType AreaType;
  vec3 Position{0};       // centre of a circle or ring; tip of a fan; start of a line
  vec3 FirstPosition{0};  // the player's first touch, for skills with SelectPointType::SecondAera

  virtual bool IsInArea(const KvUnit::Unit& target) const = 0;
  // Returns a random place in the area, and uses two recorded random numbers of the unit. CircleArea, RingArea and
  // FanShapedArea use their angles in degrees as if they were radians, so the place can be outside of the fan. Don't
  // correct that: existing records depend on it.
  virtual vec3 GetRandomPostion(const KvUnit::Unit& src_unit) const { return vec3(0); }
  virtual void grow(float more) {}  // enlarges each radius, or the width and the length, by `more` cells

protected:
  float distanceTo(const KvUnit::Unit& target) const;
};

struct CircleArea : Area {
  explicit CircleArea(float radius = 0) : Area(GameLib::AreaType::Cirlcle), Radius(radius) {}
  float Radius;  // 0 or less: contains all units
  bool IsInArea(const KvUnit::Unit& target) const override;
  vec3 GetRandomPostion(const KvUnit::Unit& src_unit) const override;
  void grow(float more) override { Radius += more; }
};

struct FanShapedArea : Area {
  explicit FanShapedArea(float radius = 0, float angle = 0, vec3 dir = vec3(0))
      : Area(GameLib::AreaType::FanShaped), Radius(radius), Angle(angle), Dir(dir) {}
  float Radius, Angle;  // Angle: full opening in degrees
  vec3 Dir;
  bool IsInCircle(const KvUnit::Unit& target) const;
  bool IsInArea(const KvUnit::Unit& target) const override;
  vec3 GetRandomPostion(const KvUnit::Unit& src_unit) const override;
  void grow(float more) override { Radius += more; }
};

struct LineArea : Area {
  explicit LineArea(float width = 0, float height = 0, vec3 dir = vec3(0))
      : Area(GameLib::AreaType::Line), LineWidth(width), LineHeight(height), Dir(dir) {}
  float LineWidth, LineHeight;  // LineHeight: length along Dir
  vec3 Dir;                     // zero: along the z axis
  bool IsInArea(const KvUnit::Unit& target) const override;
  vec3 GetRandomPostion(const KvUnit::Unit& src_unit) const override;
  void grow(float more) override { LineWidth += more, LineHeight += more; }
};

struct RingArea : Area {
  explicit RingArea(float max = 0, float min = 0) : Area(GameLib::AreaType::Ring), RadiusMax(max), RadiusMin(min) {}
  float RadiusMax, RadiusMin;
  bool IsInArea(const KvUnit::Unit& target) const override;
  vec3 GetRandomPostion(const KvUnit::Unit& src_unit) const override;
  void grow(float more) override { RadiusMax += more, RadiusMin += more; }
};

struct SingleUnitArea : Area {
  explicit SingleUnitArea(float range = 0) : Area(GameLib::AreaType::SingleUnit), Range(range) {}
  Ref<KvUnit::Unit> Unit;  // the unit at which the skill is aimed
  // 0 or less: contains all units. If the player casts the skill, -1 also means that the caster is the target, and -2
  // that no target is needed.
  float Range;
  bool IsInArea(const KvUnit::Unit& target) const override;
};

}  // namespace Ostra::GameLib
