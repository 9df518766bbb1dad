#include "units/Passersby.h"

#include "ground/CurrentScene.h"
#include "ground/Ground.h"
#include "ground/PathGrid.h"

namespace Ostra {

void Passersby::onStart() {
  for (const Ref<Object>& child : object().children()) {
    Walker& walker = walkers_.emplace_back(Walker{child, child->component<Animator>()});
    walker.pause = 4 * random_.fraction();
  }
}

void Passersby::onFrame() {
  const bool isPeace = !CurrentScene::IsBattleScene();
  const PathGrid& ways = PathGrid::current();
  const bool isNewGround = std::exchange(knownGridVersion_, ways.version()) != ways.version();
  for (Walker& walker : walkers_) {
    walker.body->setActive(isPeace);
    if (!isPeace) continue;
    if (isNewGround && !ways.canStand(walker.place)) {
      const auto free = ways.randomCorner(0, random_);
      walker.place = free ? vec2(*free) * 0.5f : vec2(0);
    }
    if (isNewGround) walker.turns.clear();  // the path may be blocked now
    walk(walker);
  }
}

void Passersby::walk(Walker& walker) {
  const float passed = World::current().clock.delta();
  const bool wasWalking = !walker.turns.empty();
  if (!wasWalking && (walker.pause -= passed) <= 0) chooseGoal(walker);
  if (!walker.turns.empty()) {
    const vec2 ahead = walker.turns.back() - walker.place;
    const float now = walker.body->transform.localAngles().y;
    const float turn = std::remainder(glm::degrees(std::atan2(ahead.x, ahead.y)) - now, 360.0f);
    walker.body->transform.setLocalAngles({0, now + turn * std::min(1.0f, passed * 8), 0});
    walker.place = PathGrid::advance(walker.place, walker.turns, speed * passed);
  }
  const bool isWalking = !walker.turns.empty();
  if (isWalking != wasWalking && walker.legs) walker.legs->set("isMove", isWalking);
  walker.body->transform.setPosition(ground().MapCenter->transform.position() +
                                     vec3(walker.place.x, PathGrid::heightAt(walker.place), walker.place.y));
}

void Passersby::chooseGoal(Walker& walker) {
  constexpr float kShortPause = 1, kLongPause = 6;
  walker.pause = glm::mix(kShortPause, kLongPause, random_.fraction());
  if (const auto goal = PathGrid::current().randomCorner(0, random_))
    walker.turns = PathGrid::current().findPath(walker.place, vec2(*goal) * 0.5f);
  std::ranges::reverse(walker.turns);
}

const MemberTable<Passersby> kPassersby = Members<&Passersby::speed>{};

}  // namespace Ostra
