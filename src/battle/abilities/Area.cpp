#include "abilities/Area.h"

#include "abilities/ScriptBuiltin.h"
#include "record/Recorder.h"

namespace Ostra::GameLib {

using KvUnit::BuiltinCallContext;
using KvUnit::NodeRef;
using KvUnit::ScriptBuiltin;
using KvUnit::Unit;

namespace {

constexpr float kNearNothing = 0.00001f;

vec3 unitLength(vec3 v) { return glm::length(v) > kNearNothing ? glm::normalize(v) : vec3(0); }

float degreesBetween(vec3 a, vec3 b) {
  return std::acos(std::clamp(glm::dot(unitLength(a), unitLength(b)), -1.0f, 1.0f)) * 57.29578f;
}

float draw(const Unit& unit) { return static_cast<float>(Recorder::Instance().GetRandomValue(unit.GetRecordId(), "")); }

// Returns the position that is `distance` cells away from `place`. `angle`: the direction in radians; 0 is along the z
// axis.
vec3 around(vec3 place, float angle, float distance) {
  const vec2 offset = vec2(std::sin(angle), std::cos(angle)) * distance;
  return glm::length(offset) > kNearNothing ? place + vec3(offset.x, 0, offset.y) : place;
}

constexpr vec3 kForward{0, 0, 1};

}  // namespace

float Area::distanceTo(const Unit& target) const {
  const vec3 way = target.transform().position() - Position;
  return glm::length(vec2(way.x, way.z));
}

bool CircleArea::IsInArea(const Unit& target) const {
  return Radius <= 0 || distanceTo(target) - target.BlockSize <= Radius;
}

vec3 CircleArea::GetRandomPostion(const Unit& src_unit) const {
  const float angle = draw(src_unit) * 360;
  return around(Position, angle, draw(src_unit) * Radius);
}

bool FanShapedArea::IsInCircle(const Unit& target) const { return distanceTo(target) - target.BlockSize <= Radius; }

bool FanShapedArea::IsInArea(const Unit& target) const {
  return IsInCircle(target) && degreesBetween(Dir, target.transform().position() - Position) < Angle * 0.5f;
}

vec3 FanShapedArea::GetRandomPostion(const Unit& src_unit) const {
  const float angle = draw(src_unit) * Angle - Angle * 0.5f + 90;
  return around(Position, angle, draw(src_unit) * Radius);
}

bool LineArea::IsInArea(const Unit& target) const {
  vec3 way = target.transform().position() - Position;
  way.y = 0;
  if (Dir != vec3(0)) way = rotationBetween(Dir, kForward) * way;
  const float half = LineWidth * 0.5f;
  return std::abs(way.x) <= half && way.z >= -half && way.z <= LineHeight;
}

vec3 LineArea::GetRandomPostion(const Unit& src_unit) const {
  const float along = draw(src_unit) * LineHeight;
  const vec3 inside{draw(src_unit) * LineWidth - LineWidth * 0.5f, 0, along};
  return Position + (Dir != vec3(0) ? rotationBetween(kForward, Dir) * inside : inside);
}

bool RingArea::IsInArea(const Unit& target) const {
  const float distance = distanceTo(target);
  return distance - target.BlockSize <= RadiusMax && distance + target.BlockSize >= RadiusMin;
}

vec3 RingArea::GetRandomPostion(const Unit& src_unit) const {
  const float angle = draw(src_unit) * 360;
  const float beyond = draw(src_unit) * (RadiusMax - RadiusMin);
  return around(Position, angle, std::abs(beyond) > kNearNothing ? RadiusMin + beyond : 0);
}

bool SingleUnitArea::IsInArea(const KvUnit::Unit& target) const {
  return Range <= 0 || distanceTo(target) - target.BlockSize <= Range;
}

namespace {

template <class Shape>
NodeRef placed(Shape shape, vec3 position) {
  auto area = std::make_shared<Shape>(shape);
  area->Position = position;
  return KvUnit::thingNode<Area>(area);
}

NodeRef circleArea(const BuiltinCallContext& call) {  // arguments: radius, centre
  const float radius = call.number(0);
  const NodeRef middle = call.value(1);  // null: the unit at the centre has left the battle
  return placed(CircleArea(radius), middle ? KvLisp::RT::EvalNode_Vector3(middle) : vec3(0));
}
NodeRef ringArea(const BuiltinCallContext& call) {  // arguments: inner radius, outer radius, centre
  const float from = call.number(0);
  const float to = call.number(1);
  return placed(RingArea(to, from), call.vector(2));
}
NodeRef lineArea(const BuiltinCallContext& call) {  // arguments: length, width, start, optional direction
  const float length = call.number(0);
  const float width = call.number(1);
  const vec3 beginning = call.vector(2);
  return placed(LineArea(width, length, call.args.size() > 3 ? call.vector(3) : vec3(0)), beginning);
}
NodeRef fanShapedArea(const BuiltinCallContext& call) {  // arguments: radius, degrees, direction, tip
  const float radius = call.number(0);
  const float degrees = call.number(1);
  const vec3 direction = call.vector(2);
  return placed(FanShapedArea(radius, degrees, direction), call.vector(3));
}

}  // namespace

const ScriptBuiltin kAreas[] = {
    {"CircleArea", circleArea},
    {"RingArea", ringArea},
    {"LineArea", lineArea},
    {"FanShapedArea", fanShapedArea},
};

}  // namespace Ostra::GameLib
