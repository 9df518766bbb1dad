#include "fighters/ModelSeparation.h"

#include "fighters/Movement.h"
#include "units/UnitVisual.h"

namespace Ostra::GameBattle {

namespace {

// Models are narrower than their fighters. The radius of a model is this share of the fighter's radius.
constexpr float kTouch = 0.8f;
constexpr float kAhead = 10;  // number of steps for which collisions are predicted

}  // namespace

void ModelSeparation::join(Ref<GameLib::KvUnit::Unit> unit) {
  const Ref<Fighter> member = Fighter::of(unit);
  const Ref<UnitVisual> body = member && member->movement->isCanMove ? member->component<UnitVisual>() : nullptr;
  if (!body) return;
  const vec3 at = member->transform().localPosition();
  Walker newcomer{member->movement.get(), body.get(), {at.x, at.z}, vec2(0), 0, kTouch * member->BlockSize};
  body->aside = freeOffsetFor(newcomer);
  newcomer.place += body->aside;
  walkers_.push_back(newcomer);
  members_.push_back({member, member->movement, body});
}

void ModelSeparation::update() {
  std::erase_if(members_, [](const Member& member) { return !member.fighter; });
  walkers_.clear();
  float widest = 0, fastest = 0;
  vec2 least(FLT_MAX), most(-FLT_MAX);
  for (const Member& member : members_) {
    if (member.fighter->IsDie() || member.movement->IsInAir()) continue;
    const vec2 place = member.body->place() + member.body->aside, step = member.body->lastStep();
    walkers_.push_back(
        {member.movement.get(), member.body.get(), place, step, glm::length(step), kTouch * member.fighter->BlockSize});
    widest = std::max(widest, walkers_.back().radius);
    fastest = std::max(fastest, walkers_.back().speed);
    least = glm::min(least, place);
    most = glm::max(most, place);
  }
  // The axis along which the fighters are spread more widely. 0: the x axis; 1: the z axis.
  const int along = most.x - least.x < most.y - least.y;
  std::ranges::sort(walkers_, {}, [along](const Walker& walker) { return walker.place[along]; });
  for (auto one = walkers_.begin(); one != walkers_.end(); ++one) {
    const float reach = one->place[along] + one->radius + widest + kAhead * (one->speed + fastest);
    for (auto other = one + 1; other != walkers_.end() && other->place[along] < reach; ++other) pushApart(*one, *other);
  }
  for (Walker& walker : walkers_) stepAside(walker);
}

// Returns an offset from the new fighter at which its model has room. If there is none, returns the tried offset with
// the smallest overlap. The existing models don't move.
vec2 ModelSeparation::freeOffsetFor(const Walker& newcomer) const {
  constexpr int kWays = 8, kRings = 4;
  constexpr float kRing = 0.3f;         // distance between two rings of tried positions, in cells
  const auto room = [&](vec2 beside) {  // below 0: overlap with the nearest model, in cells; 0: no overlap
    float least = 0;
    for (const Walker& other : walkers_)
      least = std::min(least, glm::distance(newcomer.place + beside, other.place) - newcomer.radius - other.radius);
    return least;
  };
  vec2 best(0);
  float most = room(best);
  for (int i = 0; i < kWays * kRings && most < 0; ++i) {
    const float angle = glm::two_pi<float>() / kWays * static_cast<float>(i);
    const vec2 beside = kRing * static_cast<float>(1 + i / kWays) * vec2(std::cos(angle), std::sin(angle));
    const float there = newcomer.movement->hasRoom(beside) ? room(beside) : most;
    if (there > most) most = there, best = beside;
  }
  return best;
}

// If two models are going to overlap, pushes them apart a little in each step. A standing model moves less than a
// walking model.
void ModelSeparation::pushApart(Walker& one, Walker& other) {
  constexpr float kStands = 0.25f;
  const float touch = one.radius + other.radius, reach = touch + kAhead * (one.speed + other.speed);
  const vec2 way = other.place - one.place, closing = one.step - other.step;
  if (glm::dot(way, way) >= reach * reach) return;
  const float speed = glm::dot(closing, closing);
  const float steps = speed > 0 ? std::clamp(glm::dot(way, closing) / speed, 0.0f, kAhead) : 0;
  const vec2 gap = way - closing * steps;  // vector between the two models when they are closest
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

// A model returns to its fighter's position while the fighter walks. If the fighter stands, the player would see the
// model slide, so it only returns if an obstacle is in the way.
void ModelSeparation::stepAside(Walker& walker) {
  constexpr float kQuick = 0.06f, kSlow = 0.02f;  // cells per step
  // `kFar`: models aren't pushed farther than this from their fighter, in cells. Only new models can be farther away.
  // `kBack`: when the model returns to its fighter, each step multiplies the distance by this factor.
  constexpr float kFar = 0.6f, kBack = 0.95f;
  const auto atMost = [](vec2 way, float most) {
    const float length = glm::length(way);
    return length > most ? way * (most / length) : way;
  };
  vec2& aside = walker.body->aside;
  const bool walks = walker.speed > 0;
  if (walker.push == vec2(0) && (!walks || aside == vec2(0))) return;
  const vec2 back = aside * (walks ? kBack : 1);
  vec2 wanted = atMost(back + atMost(walker.push, walks ? kQuick : kSlow), std::max(kFar, glm::length(aside)));
  if (glm::length(wanted) < 0.005f) wanted = vec2(0);
  aside = walker.movement->hasRoom(wanted) ? wanted : aside * kBack;
}

}  // namespace Ostra::GameBattle
