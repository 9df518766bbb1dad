#include "abilities/Unit.h"
#include "drawing/Renderer.h"
#include "physics/Collider.h"
#include "town/BuildingCombineManager.h"
#include "town/UnitBindingPoint.h"
#include "units/UnitCombineManager.h"
#include "world/World.h"

namespace Ostra::GameLib::KvUnit {

// Heroes get a trigger collider, so that bullets and charging units can touch them.
void Unit::Init(IUnitScene& scene) {
  if (std::exchange(Scene, &scene) == &scene) return;
  meshes_ = object().componentsBelow<MeshRenderer>(Search::Active);
  if (ObjType != Kind::Hero || component<BoxCollider>()) return;
  const Ref<BoxCollider> body = object().add<BoxCollider>();
  body->setCenter({0, 1, 0});
  body->setSize({1, 1.5f, 1});
  body->setTrigger(true);
  object().add<MovingColliderMarker>();
}

void Unit::onTriggerEntered(Collider& other) {
  if (const Ref<Unit> unit = other.object().component<Unit>()) CallEvent("OnTriggerEnter", {Handle(unit)});
}

void Unit::SetTrailEnable(bool vs) {
  constexpr float kSeen = 0.3f;  // seconds for which each part of a trail is visible
  for (const Ref<TrailRenderer>& trail : object().componentsBelow<TrailRenderer>(Search::All)) {
    trail->setEnabled(vs);
    trail->time = vs ? kSeen : 0;
  }
}

// Shows or hides the separate mesh of a unit that is normally drawn together with other units.
void Unit::SetActiveMesh(bool active) {
  const bool isBaked = ObjType == Kind::Zabing     ? UnitCombineManager::Instance().IsBaked(GUID)
                       : ObjType == Kind::Building ? BuildingCombineManager::Instance().IsBaked(GUID)
                                                   : false;
  if (!isBaked) return;
  const auto isShield = [](Ref<Object> object) {
    return object && object->name.find("Effect_Bui_hudun_") != std::string::npos;
  };
  for (const Ref<MeshRenderer>& mesh : meshes_) {
    if (!mesh) continue;
    const Ref<Object> parent = mesh->object().parent();
    if (!isShield(parent) && !(parent && isShield(parent->parent()))) mesh->setEnabled(active);
  }
}

namespace {

struct Point {
  std::string_view name;
  Ref<Object> UnitBindingPoint::* place;
};
constexpr Point kPoints[] = {{"HeadPoint", &UnitBindingPoint::HeadPoint},
    {"CenterPoint", &UnitBindingPoint::CenterPoint}, {"FootPoint", &UnitBindingPoint::FootPoint},
    {"FirePoint", &UnitBindingPoint::FirePoint}};

}  // namespace

Ref<Object> Unit::GetBindingPoint(std::string_view pointName) const {
  const auto points = object().componentBelow<UnitBindingPoint>(Search::Active);
  const auto* const point = std::ranges::find(kPoints, pointName, &Point::name);
  return points && point != std::end(kPoints) ? (*points).*point->place : Ref<Object>(object());
}

// The displayed model is between the last two steps, at a place that depends on the frame rate.
vec3 Unit::positionOf(std::string_view pointName) {
  const Ref<Object> point = GetBindingPoint(pointName);
  if (!point) return transform().position();
  show(1);
  const vec3 position = point->transform.position();
  show(World::current().clock.frameInterpolation());
  return position;
}

void Unit::AttackToBindingPoint(Ref<Object> attached, std::string_view pointName) {
  const auto points = object().componentBelow<UnitBindingPoint>(Search::Active);
  const auto* const point = std::ranges::find(kPoints, pointName, &Point::name);
  if (!points || point == std::end(kPoints)) return;
  if (const Ref<Object> place = (*points).*point->place)
    attached->setParent(place, Object::Keep::LocalPlace);
  else
    Log::error("{}:  {}为null", points->object().parent() ? points->object().parent()->name : "", pointName);
}

const MemberTable<Unit> kUnit = {};

}  // namespace Ostra::GameLib::KvUnit
