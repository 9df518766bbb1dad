#include "abilities/Mover.h"

#include "abilities/IUnitScene.h"
#include "abilities/ScriptBuiltin.h"
#include "core/LogConsole.h"

namespace Ostra::GameLib::KvUnit {

namespace {

constexpr float kThere = 0.3f;  // cells; a unit on an arc has arrived when it is this close to its goal

float stepTime() { return World::current().clock.delta(); }

// A point of the arc. way: share of the distance to the goal; height: share of the maximum height.
struct ArcPoint {
  float way, height;
};
constexpr ArcPoint kArc[] = {{0, 0}, {0.05f, 1 / 3.0f}, {0.15f, 5 / 8.0f}, {0.3f, 7 / 8.0f}, {0.37f, 23 / 24.0f},
    {0.45f, 1}, {0.55f, 1}, {0.63f, 23 / 24.0f}, {0.7f, 7 / 8.0f}, {0.85f, 5 / 8.0f}, {0.95f, 1 / 3.0f}, {1, 0}};

}  // namespace

void Mover::end() {
  IsFinish = true;
  IsMove = false;
  if (SrcUnit) SrcUnit->RemoveMover(*this);
  MoveEndEvent();
}

void LineMover::Start() {
  Mover::Start();
  preMovePos_ = SrcUnit->transform().position();
}

void LineMover::OnUpdate() {
  if (!IsMove) return;
  Transform& place = SrcUnit->transform();
  if (SrcUnit->Scene && SrcUnit->Scene->IsOutSide(place.position())) return end();
  place.setPosition(place.position() + MoveDir * (Speed * stepTime()));
  place.lookAt(place.position() + MoveDir);
  if (glm::distance(preMovePos_, place.position()) > MoveDistance) end();
}

void TrackMover::SetTarget(Ref<Unit> target) {
  targetUnit_ = target;
  targetOffset_ = target->positionOf("CenterPoint") - target->transform().position();
}

void TrackMover::OnUpdate() {
  if (!IsMove || IsFinish) return;
  if (!targetUnit_) return end();
  Transform& place = SrcUnit->transform();
  const vec3 aim = targetUnit_->transform().position() + targetOffset_, way = aim - place.position();
  const float step = Speed * stepTime();
  if (way != vec3(0)) {
    place.setPosition(place.position() + glm::normalize(way) * step);
    place.lookAt(aim);
  }
  if (glm::distance(place.position(), aim) < step) end();
}

void ParabolaMover::Start() {
  Mover::Start();
  const vec3 way = TargetPosition - SrcPosition;
  paths_.clear();
  for (const ArcPoint& point : kArc)
    paths_.push_back(SrcPosition + way * point.way + vec3(0, Height * point.height, 0));
  tween_ = moveAlong(SrcUnit->object(), paths_, glm::length(way) / Speed, {this, &ParabolaMover::lookAhead});
}

void ParabolaMover::lookAhead(int32_t index) {
  const size_t next = static_cast<size_t>(index) + 1;
  if (SrcUnit && SrcUnit->ObjType == ObjType::Bullet && next < paths_.size()) SrcUnit->transform().lookAt(paths_[next]);
}

// Raises MoveEndEvent shortly before the unit reaches its goal. Bullets stop at that moment. Other units continue to
// the goal.
void ParabolaMover::OnUpdate() {
  if (glm::distance(SrcUnit->transform().position(), TargetPosition) >= kThere) return;
  if (SrcUnit->ObjType == ObjType::Bullet) tween_.stop();
  MoveEndEvent();
  IsFinish = true;
  if (SrcUnit) SrcUnit->RemoveMover(*this);
}

namespace {

NodeRef lineMover(const BuiltinCallContext& call) {  // arguments: direction, speed, distance
  auto mover = std::make_shared<LineMover>();
  mover->MoveDir = call.vector(0);
  mover->Speed = call.number(1);
  mover->MoveDistance = call.number(2);
  return thingNode<Mover>(mover);
}
NodeRef parabolaMover(const BuiltinCallContext& call) {  // arguments: target, height, speed
  auto mover = std::make_shared<ParabolaMover>();
  mover->TargetPosition = call.vector(0);
  mover->Height = call.number(1);
  mover->Speed = call.number(2);
  return thingNode<Mover>(mover);
}

}  // namespace

const ScriptBuiltin kMovers[] = {{"LineMover", lineMover}, {"ParabolaMover", parabolaMover}};

}  // namespace Ostra::GameLib::KvUnit
