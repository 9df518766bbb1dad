#pragma once

#include <memory>

#include "abilities/Unit.h"

namespace Ostra::GameLib {

enum class AreaType : int32_t { Cirlcle, FanShaped, Line, Ring, SingleUnit };

// Where a skill may be aimed, or whom it reaches. Distances are those on the ground, up to where a unit begins.
struct Area {
  static constexpr const char* kExpected = "an area";

  explicit Area(GameLib::AreaType type) : AreaType(type) {}
  virtual ~Area() = default;

  const GameLib::AreaType AreaType;
  vec3 Position{0};       // its middle; of a line its beginning
  vec3 FirstPosition{0};  // where the player began to aim

  virtual bool IsInArea(const KvUnit::Unit& target) const = 0;
  // Two draws from the unit's recorded numbers. Angles count as radians here, whatever they are elsewhere: records
  // repeat it.
  virtual vec3 GetRandomPostion(const KvUnit::Unit& src_unit) const { return vec3(0); }
  virtual void grow(float more) {}  // in all its sizes

protected:
  float distanceTo(const KvUnit::Unit& target) const;
};

struct CircleArea : Area {
  explicit CircleArea(float radius = 0) : Area(GameLib::AreaType::Cirlcle), Radius(radius) {}
  float Radius;  // up to 0: everybody is inside
  bool IsInArea(const KvUnit::Unit& target) const override;
  vec3 GetRandomPostion(const KvUnit::Unit& src_unit) const override;
  void grow(float more) override { Radius += more; }
};

struct FanShapedArea : Area {
  explicit FanShapedArea(float radius = 0, float angle = 0, vec3 dir = vec3(0))
      : Area(GameLib::AreaType::FanShaped), Radius(radius), Angle(angle), Dir(dir) {}
  float Radius, Angle;  // from edge to edge, in degrees
  vec3 Dir;
  bool IsInCircle(const KvUnit::Unit& target) const;
  bool IsInArea(const KvUnit::Unit& target) const override;
  vec3 GetRandomPostion(const KvUnit::Unit& src_unit) const override;
  void grow(float more) override { Radius += more; }
};

struct LineArea : Area {
  explicit LineArea(float width = 0, float height = 0, vec3 dir = vec3(0))
      : Area(GameLib::AreaType::Line), LineWidth(width), LineHeight(height), Dir(dir) {}
  float LineWidth, LineHeight;  // across, and along its direction
  vec3 Dir;                     // none: along z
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
  Ref<KvUnit::Unit> Unit;  // who was chosen
  float Range;             // up to 0: everybody is inside
  bool IsInArea(const KvUnit::Unit& target) const override;
};

}  // namespace Ostra::GameLib
