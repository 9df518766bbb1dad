#include "units/UnitWalk.h"

#include "ground/GridQueries.h"
#include "ground/PathGrid.h"
#include "units/BaseObject.h"
#include "world/World.h"

namespace Ostra {

namespace {

constexpr float kTurn = 400;       // speed at which a unit turns, in degrees per second
constexpr float kTurnsFirst = 60;  // degrees; if the unit has to turn further than this, it doesn't walk meanwhile

}  // namespace

vec2 UnitWalk::place() const {
  const vec3 position = GridQueries::GetGridPos(transform().position());
  return {position.x, position.z};
}

void UnitWalk::PutAt(vec2 place) {
  transform().setPosition(ground().MapCenter->transform.position() + vec3(place.x, PathGrid::heightAt(place), place.y));
}

void UnitWalk::PutAt(vec3 position) {
  const vec3 place = GridQueries::GetGridPos(position);
  PutAt(vec2(place.x, place.z));
}

void UnitWalk::StartAI(bool) {
  turningPoints_.clear();
  knownGridVersion_.reset();
}

bool UnitWalk::GoTo(vec2 goal) {
  reactToGroundChanges();
  turningPoints_.clear();
  if (PathGrid::current().canStand(place())) turningPoints_ = PathGrid::current().findPath(place(), goal);
  std::ranges::reverse(turningPoints_);
  return IsWalking();
}

// Returns whether the unit stands on its own building, such as the altar of a hero, or before the gate.
bool UnitWalk::isAtHome() const {
  const Ref<GameBattle::BaseObject> unit = component<GameBattle::BaseObject>();
  if (unit && unit->isOutCity) return true;  // no path leads to the places before the gate
  const GridInfo* const cell = GridQueries::GameCoordinateToGridInfo(place());
  return unit && unit->fatherBuild && cell && cell->buildInfo == unit->fatherBuild;
}

// Reacts to changes of the ground. If something was built on the unit's position, moves the unit to free ground, unless
// it is at home. If the path is blocked now, searches for a new path to the same goal.
void UnitWalk::reactToGroundChanges() {
  const PathGrid& ways = PathGrid::current();
  if (std::exchange(knownGridVersion_, ways.version()) == ways.version()) return;
  if (!ways.canStand(place())) {
    turningPoints_.clear();
    if (const auto aside = isAtHome() ? std::nullopt : ways.nearestCorner(place())) PutAt(vec2(*aside) * 0.5f);
    return;
  }
  vec2 at = place();
  PutAt(at);  // the unit's altar may have been moved to another terrace, together with the unit
  for (size_t i = turningPoints_.size(); i-- > 0; at = turningPoints_[i])
    if (!ways.isClear(at, turningPoints_[i])) {
      GoTo(vec2(turningPoints_.front()));
      return;
    }
}

bool UnitWalk::turnTo(vec2 direction) {
  const float angle = glm::degrees(std::atan2(direction.x, direction.y)), now = transform().localAngles().y;
  const float turn = std::remainder(angle - now, 360.0f), most = kTurn * World::current().clock.delta();
  if (turn != 0) transform().setLocalAngles({0, now + std::clamp(turn, -most, most), 0});
  return std::abs(turn) <= kTurnsFirst;
}

void UnitWalk::onUpdate() {
  reactToGroundChanges();
  if (turningPoints_.empty()) return;
  const vec2 at = place();
  if (turnTo(turningPoints_.back() - at))
    PutAt(PathGrid::advance(at, turningPoints_, speed * World::current().clock.delta()));
}

const MemberTable<UnitWalk> kUnitWalk = Members<&UnitWalk::speed>{};

}  // namespace Ostra
