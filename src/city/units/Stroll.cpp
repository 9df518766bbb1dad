#include "units/Stroll.h"

#include "ground/PathGrid.h"
#include "units/SceneUnits.h"
#include "units/UnitWalk.h"
#include "world/World.h"

namespace Ostra {

namespace {

// Maximum distance of a random goal from the unit's home or position, in cells on each axis: kNear for heroes and
// soldiers, kFar for villagers.
constexpr float kNear = 3, kFar = 10;
constexpr float kShortPause = 0.5f, kLongPause = 2;
// The unit tries this number of random goals near its home, and then as many near its position. If no path leads to any
// of them, it waits.
constexpr int kTries = 8;

}  // namespace

void Stroll::onUpdate() {
  const Ref<UnitWalk> walk = component<UnitWalk>();
  if (!isActive_ || !walk) return;
  if (walk->IsWalking()) {
    wasWalking_ = true;
    return;
  }
  Random& random = SceneUnits::Instance()->random();
  if (std::exchange(wasWalking_, false))
    pause_ = isVillager() ? 0 : glm::mix(kShortPause, kLongPause, random.fraction());  // villagers walk on at once
  pause_ -= World::current().clock.delta();
  if (pause_ <= 0 && !chooseGoal(*walk)) pause_ = kLongPause;
}

bool Stroll::isVillager() const {
  return component<GameBattle::BaseObject>()->ObjType == GameBattle::BaseObject::Kind::People;
}

// Chooses a random goal near home. If no path leads to such a goal, chooses a random goal near the unit.
bool Stroll::chooseGoal(UnitWalk& walk) {
  const GameBattle::BaseObject& unit = *component<GameBattle::BaseObject>();
  const IAttackable* const building = unit.fatherBuild.get();
  const vec2 place = walk.place();
  if (home_.x < 0) home_ = place;
  const vec2 home = building ? vec2(building->A, building->B) + vec2(building->gridW, building->gridH) * 0.5f : home_;
  const float reach = isVillager() ? kFar : kNear;

  Random& random = SceneUnits::Instance()->random();
  const PathGrid& ways = PathGrid::current();
  const auto here = ways.nearestCorner(place);
  if (!here) return false;
  for (const vec2 middle : {home, place})
    for (int i = 0; i < kTries; ++i) {
      const vec2 offset = vec2(random.fraction(), random.fraction()) * 2.0f - 1.0f;
      const ivec2 goal = glm::round(2.0f * (middle + offset * reach));
      if (ways.areConnected(*here, goal) && walk.GoTo(vec2(goal) * 0.5f)) return true;
    }
  return false;
}

const MemberTable<Stroll> kStroll = {};

}  // namespace Ostra
