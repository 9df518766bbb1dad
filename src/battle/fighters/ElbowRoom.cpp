#include "fighters/ElbowRoom.h"

#include "fighters/Legs.h"
#include "units/UnitBody.h"

namespace Ostra::GameBattle {

namespace {

constexpr float kTouch = 0.8f;  // of their sizes: nearer than that, two models would meet
constexpr float kAhead = 10;    // steps that they look ahead

}  // namespace

// Who has a body that can walk. Whoever comes is looked for now and then: most who fight are buildings.
void ElbowRoom::callRoll(const std::vector<Ref<GameLib::KvUnit::Unit>>& units) {
  roll_.clear();
  for (const Ref<GameLib::KvUnit::Unit>& unit : units)
    if (const Ref<Fighter> he = Fighter::of(unit); he && he->legs->isCanMove)
      if (const Ref<UnitBody> body = he->component<UnitBody>()) roll_.push_back({he, he->legs, body});
}

void ElbowRoom::make(const std::vector<Ref<GameLib::KvUnit::Unit>>& units) {
  constexpr int kRollCall = 10;  // steps
  if (steps_++ % kRollCall == 0) callRoll(units);
  walkers_.clear();
  float widest = 0, fastest = 0;
  for (const Member& he : roll_) {
    if (!he.who || he.who->IsDie() || he.legs->IsInAir()) continue;
    const vec2 step = he.body->lastStep();
    walkers_.push_back({he.legs.get(), he.body.get(), he.body->place() + he.body->aside, step, glm::length(step),
        kTouch * he.who->BlockSize});
    widest = std::max(widest, walkers_.back().radius);
    fastest = std::max(fastest, walkers_.back().speed);
  }
  std::ranges::sort(walkers_, {}, [](const Walker& walker) { return walker.place.x; });
  for (auto one = walkers_.begin(); one != walkers_.end(); ++one) {
    const float reach = one->place.x + one->radius + widest + kAhead * (one->speed + fastest);
    for (auto other = one + 1; other != walkers_.end() && other->place.x < reach; ++other) part(*one, *other);
  }
  for (Walker& walker : walkers_) stepAside(walker);
}

// They share the way out of it until they meet. Who stands makes less room than who walks; head on, both keep right.
void ElbowRoom::part(Walker& one, Walker& other) {
  constexpr float kStands = 0.25f;
  const float touch = one.radius + other.radius, reach = touch + kAhead * (one.speed + other.speed);
  const vec2 way = other.place - one.place, closing = one.step - other.step;
  if (glm::dot(way, way) >= reach * reach) return;
  const float speed = glm::dot(closing, closing);
  const float steps = speed > 0 ? std::clamp(glm::dot(way, closing) / speed, 0.0f, kAhead) : 0;
  const vec2 gap = way - closing * steps;  // when they are nearest
  const float distance = glm::length(gap);
  if (distance >= touch) return;
  constexpr float kHeadOn = 0.05f;
  const vec2 side = distance > kHeadOn ? gap / distance
                    : speed > 0        ? vec2(-closing.y, closing.x) / std::sqrt(speed)
                                       : vec2(1, 0);
  const auto share = [](const Walker& walker) { return walker.speed == 0 ? kStands : 1; };
  const float room = (touch - distance) / (steps + 1) / (share(one) + share(other));
  one.push -= side * room * share(one);
  other.push += side * room * share(other);
}

void ElbowRoom::stepAside(Walker& walker) {
  constexpr float kQuick = 0.06f, kFar = 0.6f, kBack = 0.95f;  // cells a step; cells; what is left of it a step later
  const auto atMost = [](vec2 way, float most) {
    const float length = glm::length(way);
    return length > most ? way * (most / length) : way;
  };
  vec2& aside = walker.body->aside;
  if (aside == vec2(0) && walker.push == vec2(0)) return;
  vec2 wanted = atMost(aside * kBack + atMost(walker.push, kQuick), kFar);
  if (glm::length(wanted) < 0.005f) wanted = vec2(0);
  aside = walker.legs->hasRoom(wanted) ? wanted : aside * kBack;
}

}  // namespace Ostra::GameBattle
