#include "fighters/Movement.h"

#include "fighters/FighterStatusEffects.h"
#include "fighters/PathFindingAI.h"
#include "fighters/PathsThroughObstacles.h"
#include "fighters/Targeting.h"
#include "fighters/UnitPositions.h"
#include "ground/GridQueries.h"
#include "ground/PathGrid.h"
#include "match/BattleState.h"
#include "record/RecordedPlace.h"
#include "record/Recorder.h"
#include "world/World.h"

namespace Ostra::GameBattle {

namespace {

// Converts game coordinates to world coordinates. Rounds them as a record does.
vec3 recordedWorld(vec2 place) {
  const vec2 world = GridQueries::GameToWorldCoordinate(place);
  return asRecorded(vec3(world.x, 0, world.y));
}
// Rounds game coordinates as a record does. Does nothing if the battle is neither recorded nor replayed.
vec2 recorded(vec2 place) {
  if (!isRecordedOrReplayed()) return place;
  const vec3 world = recordedWorld(place);
  return GridQueries::WorldToGameCoordinate({world.x, world.z});
}

vec3 onlyThousandths(vec3 v) { return {asRecorded(v.x), v.y, asRecorded(v.z)}; }

// Records store rounded positions. The fighter moves to the rounded position, so that the battle and its replay
// continue from the same place.
void moveToRecordedPosition(Movement& movement) {
  constexpr float kStep = 0.1f;
  const vec3 was = movement.transform().position();
  if (!isRecordedOrReplayed()) return movement.transform().setPosition(asRecorded(was));
  movement.PutAt(recorded(movement.place()));
  vec3 place = asRecorded(movement.transform().position());
  // The ground at the rounded position has another height, for example because a wall stands there.
  if (std::abs(place.y - was.y) > kStep) place.y = was.y;
  movement.transform().setPosition(place);
}

// Returns the place to which moveToRecordedPosition moves the fighter.
vec2 recordedPlace(const Movement& movement) {
  const vec3 position = asRecorded(movement.transform().position());
  return GridQueries::WorldToGameCoordinate({position.x, position.z});
}

}  // namespace

vec2 Movement::place() const {
  const vec3 position = transform().position();
  return GridQueries::WorldToGameCoordinate({position.x, position.z});
}

float Movement::groundAt(vec2 place) const {
  return UnitPositions::isOpenField(*fighter) ? ground().OutSideMapCenter.y
                                              : GridQueries::SceneHeight() + PathGrid::heightAt(place);
}

void Movement::PutAt(vec2 place) {
  const vec2 world = GridQueries::GameToWorldCoordinate(place);
  transform().setPosition({world.x, groundAt(place), world.y});
}

bool Movement::hasRoom(vec2 beside) const {
  constexpr float kEven = 0.3f;
  const vec2 there = place() + beside;
  return UnitPositions::isOpenField(*fighter) ||
         (PathGrid::current().canStand(there) && std::abs(groundAt(there) - transform().position().y) < kEven);
}

// When a walking fighter stops, its position is rounded. The rounded place must be free, too: otherwise the fighter
// would walk on at once, and come back.
bool Movement::StandHere() {
  const vec2 here = isMove ? recordedPlace(*this) : place();
  if (UnitPositions::Instance().hasReserved(*fighter, here)) return true;
  // False: something, such as a skill, has moved the fighter into an obstacle.
  const bool isGround = UnitPositions::isOpenField(*fighter) || PathGrid::current().canStand(here);
  if (!isGround || !UnitPositions::Instance().isFree(here, *fighter)) return false;
  UnitPositions::Instance().reserve(*fighter, here);
  return true;
}

void Movement::StandAside() {
  if (StandHere()) return;
  if (const auto free = UnitPositions::Instance().nearestFree(place(), *fighter)) walkTo(*free);
}

bool Movement::IsSameGrid() const { return !UnitPositions::Instance().isFree(place(), *fighter); }

// --- Destinations.

namespace {

// Returns true if the fighter is at most one battle step away from `place`.
bool isAlmostThere(const Movement& movement, vec2 place) {
  constexpr float kLongestStep = 0.3f;  // cells; no fighter walks farther than this in one battle step
  return glm::distance(movement.place(), place) <= kLongestStep;
}

// Records the current position if the fighter leaves its path just before a turning point. Without this record, a
// replay would move the fighter to that turning point first. A jump goes on, so its end must not be recorded.
void recordEndBeforeTurn(Movement& movement, vec2 turn) {
  if (!battleState().isRecorded || !movement.isMove || movement.IsInAir() || !isAlmostThere(movement, turn)) return;
  moveToRecordedPosition(movement);
  movement.fighter->AddEvent(
      RecordFactory::CreateMoverOverRecord(movement.fighter->GetRecordId(), movement.transform().position()));
}

}  // namespace

void Movement::setPath(std::vector<vec2> way) {
  if (!path_.empty()) recordEndBeforeTurn(*this, path_.back());
  std::ranges::reverse(way);
  for (vec2& turn : way) turn = recorded(turn);
  path_ = std::move(way);
  legEnd_.reset();
  hasJumps_ = isPassing_ = false;
}

void Movement::walkTo(vec2 place) {
  UnitPositions::Instance().reserve(*fighter, place);
  setPath(PathFindingAI::Instance().FindPathList(*fighter, this->place(), place));
}

// Walks to a lower place. The path may jump down from edges and high walls if that is shorter than the stairs.
void Movement::walkDownTo(vec2 place) {
  UnitPositions::Instance().reserve(*fighter, place);
  setPath(PathsThroughObstacles::current()
          .findDown(this->place(), place, UnitPositions::Instance().positionsOfOthers(*fighter))
          .turns);
  hasJumps_ = true;
}

// Returns true if the fighter has a target, but no path or an outdated path. A path is also outdated if the target has
// moved too far since the path was found.
bool Movement::needsNewPath() const {
  constexpr float kFarther = 0.25f;  // how far the target may move, as a share of its distance from the fighter
  const Ref<Fighter> aim = fighter->targets->aim();
  if (!aim || path_.empty() || isPathOutdated_) return bool(aim);
  const vec2 now = aim->movement->place();
  return glm::distance(now, targetPosition_) > 0.5f + kFarther * glm::distance(now, place());
}

bool Movement::PathFinding() {
  if (!isWaiting_ && secondsToNextSearch_ <= 0 && isCanMove && needsNewPath()) {
    isWaiting_ = true;
    PathFindingAI::Instance().ask(this);
  }
  return IsHaveMovePath() || isWaiting_;
}

// If all places around the target are taken, the fighter changes to the next best target, if that has a free place.
// Otherwise it waits behind the other fighters. A taunted fighter keeps its target. So does a healer, if no other
// fighter needs healing more.
void Movement::findPath() {
  isWaiting_ = false;
  Ref<Fighter> aim = fighter->targets->aim();
  if (!aim || fighter->IsDie() || IsInAir()) return;
  const UnitPositions& places = UnitPositions::Instance();
  UnitPositions::AttackPosition attack = places.attackPosition(*fighter, *aim);
  if (attack.isCrowded && !fighter->states->isRidicule)
    if (const Ref<Fighter> another = fighter->targets->SearchAnother())
      if (const UnitPositions::AttackPosition free = places.attackPosition(*fighter, *another);
          free.place && !free.isCrowded) {
        fighter->targets->SetTarget(another, true);
        aim = another;
        attack = free;
      }
  isPathOutdated_ = false;
  targetPosition_ = aim->movement->place();
  const bool isOnMap = !UnitPositions::isOpenField(*fighter);
  if (attack.place) {
    const bool isFarBelow = isOnMap && groundAt(place()) > groundAt(*attack.place) + 0.5f;
    if (isFarBelow)
      walkDownTo(*attack.place);
    else
      walkTo(*attack.place);
  } else if (isOnMap) {
    findPathOverObstacles(*aim);
  }
  constexpr float kPatience = 0.5f;
  if (path_.empty() || attack.isCrowded) secondsToNextSearch_ = kPatience;
}

// Finds a path on which the fighter may jump over obstacles. If a building blocks the path, the fighter attacks that
// building first.
void Movement::findPathOverObstacles(const Fighter& aim) {
  const UnitPositions::AttackPosition attack =
      UnitPositions::Instance().attackPosition(*fighter, aim, UnitPositions::PathType::OverObstacles);
  PathsThroughObstacles::Path way = PathsThroughObstacles::current().find(
      place(), attack.place.value_or(aim.movement->place()), UnitPositions::Instance().positionsOfOthers(*fighter));
  setPath(std::move(way.turns));
  hasJumps_ = true;
  const auto inTheWay =
      way.blockingBuilding ? way.blockingBuilding->object().componentBelow<Fighter>(Search::Active) : nullptr;
  if (inTheWay && inTheWay != Ref(aim)) {
    fighter->targets->SetAttackTarget(inTheWay);
    isPathOutdated_ = true;
  } else if (attack.place) {
    UnitPositions::Instance().reserve(*fighter, *attack.place);
  }
}

void Movement::SetTargetPos(vec3 position) {
  constexpr float kSame = 0.5f;
  const vec2 there = GridQueries::WorldToGameCoordinate({position.x, position.z});
  if (glm::distance(path_.empty() ? place() : path_.front(), there) < kSame) return;
  if (const auto free = UnitPositions::Instance().nearestFree(there, *fighter)) walkTo(*free);
}

void Movement::Flee() {
  if (const Ref<Fighter> aim = fighter->targets->aim())
    SetTargetPos(2.0f * transform().position() - aim->transform().position());
}

void Movement::Xunluo() {
  constexpr float kNear = 3, kFar = 10, kShortPause = 0.5f, kLongPause = 2;
  if (!path_.empty() || pause_ > 0 || !isCanMove) return;
  if (!home_) home_ = place();
  const IAttackable* const building = fighter->fatherBuild.get();
  const vec2 home = building ? vec2(building->A, building->B) + vec2(building->gridW, building->gridH) * 0.5f : *home_;
  const bool isVillager = fighter->ObjType == BaseObject::Kind::People;  // villagers walk farther, without pauses
  const float reach = isVillager ? kFar : kNear;
  Random& random = Recorder::Instance().unrecorded();
  const vec2 offset = vec2(random.fraction(), random.fraction()) * 2.0f - 1.0f;
  pause_ = isVillager ? 0 : glm::mix(kShortPause, kLongPause, random.fraction());
  if (const auto free = UnitPositions::Instance().nearestFree(home + offset * reach, *fighter)) walkTo(*free);
}

// In a replay, only the record can stop the fighter.
void Movement::ResetPath() {
  if (!battleState().isReplay) halt();
}

void Movement::halt() {
  path_.clear();
  OnMoveOver();
}

// --- Movement.

void Movement::onUpdate() {
  constexpr float kTurn = 720;  // degrees per second
  const float passed = World::current().clock.delta();
  if (isCanMove && !fighter->IsDie()) {
    const vec2 here = place();
    const bool isOnItsWay = (isMove || yieldTime_ > 0) && !path_.empty();
    UnitPositions::Instance().update(
        *fighter, std::exchange(reportedPosition_, here), here, isOnItsWay ? heading() : vec2(0));
  }
  secondsToNextSearch_ = std::max(secondsToNextSearch_ - passed, 0.0f);
  if (path_.empty()) pause_ = std::max(pause_ - passed, 0.0f);
  if (flight_) fly();
  if (!targetAngle_) return;
  const float now = transform().localAngles().y, turn = std::remainder(*targetAngle_ - now, 360.0f),
              most = kTurn * passed;
  transform().setLocalAngles({0, now + std::clamp(turn, -most, most), 0});
  if (std::abs(turn) <= most) targetAngle_.reset();
}

vec2 Movement::heading() const {
  const vec2 ahead = path_.back() - place();
  return ahead == vec2(0) ? ahead : glm::normalize(ahead);
}

bool Movement::Move() {
  const float speed = MaxSpeed();
  if (path_.empty() || speed == 0 || fighter->states->IsFreeze()) {
    OnMoveOver();
    return false;
  }
  if (IsInAir()) return true;
  if (!battleState().isReplay) {
    if (mustWait(speed)) return true;
    walkAround(speed);
  }
  if (legEnd_ != path_.back()) beginLeg();
  if (IsInAir()) return true;
  if (!std::exchange(isMove, true)) fighter->callHook(&FighterPart::ActionMove, true);
  float step = speed * World::current().clock.delta();
  mileage_ += step;
  vec2 here = place();
  if (const vec2 ahead = path_.back() - here; ahead != vec2(0))
    targetAngle_ = glm::degrees(std::atan2(ahead.x, ahead.y));
  while (step > 0 && !path_.empty()) {
    const vec2 ahead = path_.back() - here;
    const float length = glm::length(ahead);
    here = length > step ? here + ahead * (step / length) : path_.back();
    step -= length;
    if (step < 0) break;
    path_.pop_back();
    if (hasJumps_) break;            // the next part of the path may be a jump, which Move() starts in the next step
    if (!path_.empty()) beginLeg();  // starts to walk to the next turning point
  }
  PutAt(here);
  return true;
}

// After waiting for another fighter or walking around it, a fighter simply walks on for this many seconds.
constexpr float kThenGoes = 0.4f;

// Returns true while the fighter waits, because another fighter walks close ahead in the same direction. Without
// waiting, the fighters of a column would end up at the same position.
bool Movement::mustWait(float speed) {
  yieldTime_ -= World::current().clock.delta();
  if (yieldTime_ <= -kThenGoes)
    if (const float tooNear = UnitPositions::Instance().missingDistanceAhead(*fighter, heading()); tooNear > 0)
      yieldTime_ = tooNear / speed;
  if (yieldTime_ > 0) OnMoveOver();
  return yieldTime_ > 0;
}

// Changes the path so that it leads around a fighter that is in the way. If there is no room, searches for a new path.
// If there is no other path either, the two fighters walk through each other. Paths with jumps aren't changed.
void Movement::walkAround(float speed) {
  // Seconds. `kAhead`: how early a fighter avoids a collision. `kSoon`: minimum time between moving to the left and
  // moving to the right.
  constexpr float kAhead = 0.5f, kSoon = 1.5f;
  if (hasJumps_ || yieldTime_ > -kThenGoes) return;
  const vec2 here = place(), ahead = path_.back() - here;
  const float length = glm::length(ahead);
  if (length < 0.1f) return;
  const float seconds = path_.size() > 1 ? kAhead : std::min(kAhead, length / speed);
  const UnitPositions::OvertakingPositions passing =
      UnitPositions::Instance().passingPositions(*fighter, ahead * (speed / length), seconds);
  // Ignores the turning point that was added to pass another fighter.
  const size_t turns = path_.size() - (isPassing_ ? 1 : 0);
  for (size_t i = 0; i < passing.count; ++i)
    if (const vec2 aside = passing.places[i]; isWalkable(here, aside)) {
      if (turns > 0 && glm::dot(path_[turns - 1] - here, aside - here) <= 0) continue;
      const bool hasJustLeftIt = yieldTime_ > -kSoon && glm::dot(swerve_, aside - here) < 0;
      if (hasJustLeftIt) continue;
      // Number of turning points that are still ahead when the fighter has reached `aside`, the position beside the
      // other fighter.
      size_t left = turns;
      while (left > 0 && glm::dot(path_[left - 1] - aside, ahead) <= 0) --left;
      if (left == 0 || !isWalkable(aside, path_[left - 1])) continue;
      recordEndBeforeTurn(*this, path_.back());
      path_.resize(left);
      path_.push_back(recorded(aside));
      beginLeg();
      isPassing_ = true;
      swerve_ = aside - here;
      yieldTime_ = 0;
      return;
    }
  if (passing.willCollide && secondsToNextSearch_ <= 0) {
    constexpr float kLooksAgain = 2;
    isPathOutdated_ = true;
    PathFinding();
    secondsToNextSearch_ = kLooksAgain;
  }
}

bool Movement::isWalkable(vec2 from, vec2 to) const {
  if (!UnitPositions::isOpenField(*fighter)) return PathGrid::current().isClear(from, to);
  return !fighter->isOutCity || (UnitPositions::isOnField(from) && UnitPositions::isOnField(to));
}

void Movement::beginLeg() {
  legEnd_ = path_.back();
  isPassing_ = false;
  if (hasJumps_ && !PathGrid::current().isClear(place(), *legEnd_)) return jumpTo(*legEnd_);
  fighter->AddEvent(RecordFactory::CreateMoveToRecord(
      fighter->GetRecordId(), toInt(transform().localAngles().y), recordedWorld(*legEnd_)));
}

void Movement::OnMoveOver() {
  if (!std::exchange(isMove, false)) return;
  legEnd_.reset();
  // During a jump or a knockback nothing is recorded, because its record already contains the whole movement.
  if (!isRecordedOrReplayed() || !(IsInAir() || isHitBack)) {
    moveToRecordedPosition(*this);
    fighter->AddEvent(RecordFactory::CreateMoverOverRecord(fighter->GetRecordId(), transform().position()));
  }
  fighter->callHook(&FighterPart::ActionMove, false);
}

void Movement::AdjustDirection(vec3 position) {
  const Ref<Object> ground = object().parent();  // the parent may be a tower, which can be rotated itself
  const vec3 way = (ground ? ground->transform.toLocal(position) : position) - transform().localPosition();
  if (glm::length(vec2(way.x, way.z)) > 0.1f) targetAngle_ = glm::degrees(std::atan2(way.x, way.z));
}

void Movement::TurnToTarget() {
  if (const Ref<Fighter> aim = fighter->targets->aim()) AdjustDirection(aim->transform().position());
}

void Movement::OnDieEnter() {
  halt();
  UnitPositions::Instance().removeDead(*fighter, reportedPosition_);
}

void Movement::onDestroyed() { UnitPositions::Instance().removeDead(*fighter, reportedPosition_); }

// --- In the air.

void Movement::jumpTo(vec2 to) {
  // `kOver`: how many cells the jump rises above its start or its end, whichever is higher.
  constexpr float kSeconds = 0.5f, kOver = 1;
  if (isRecordedOrReplayed()) moveToRecordedPosition(*this);
  const float from = transform().position().y, there = groundAt(to), top = std::max(from, there) + kOver;
  const vec2 way = to - place();
  flight_ = {JumpArc(from, top, there, kSeconds), way / kSeconds, 0, to};
  targetAngle_ = glm::degrees(std::atan2(way.x, way.y));
  const auto whole = [](float height) { return toInt(height - GridQueries::SceneHeight()); };
  fighter->AddEvent(RecordFactory::CreateJumpRecord(fighter->GetRecordId(), transform().position(), recordedWorld(to),
      whole(from), whole(there), whole(top), kSeconds));
  fighter->callHook(&FighterPart::Jump, true);
}

void Movement::HitBack(vec3 direction, float delay, float distance, float height, bool isRecord) {
  if ((battleState().isReplay && !isRecord) || isHitBack || IsInAir() || !isCanCrash) return;
  moveToRecordedPosition(*this);
  direction = onlyThousandths(direction);
  for (float* const figure : {&delay, &distance, &height}) *figure = asRecorded(*figure);
  fighter->AddEvent(RecordFactory::CreateHitBackRecord(
      fighter->GetRecordId(), transform().position(), direction, false, delay, distance, height));
  UnitPositions::Instance().release(*fighter);
  isHitBack = true;
  halt();
  fighter->states->Interrupt();
  const vec2 flat(direction.x, direction.z);
  if (delay > 0)
    start(startKnockbackLater(flat, delay, distance, height));
  else
    startKnockback(flat, distance, height);
}

Routine Movement::startKnockbackLater(vec2 direction, float delay, float distance, float height) {
  co_await seconds(delay);
  startKnockback(direction, distance, height);
}

namespace {

constexpr float kKnockback = 1;  // duration of a knockback in seconds

}  // namespace

void Movement::startKnockback(vec2 direction, float distance, float height) {
  constexpr float kFar = 5, kHigh = 2;
  const float from = transform().position().y, length = glm::length(direction);
  const vec2 way = length > 0 ? direction / length * (distance == 0 ? kFar : distance) : vec2(0);
  const float to = fighter->isOutCity ? from : std::min(from, groundAt(place() + way));
  flight_ = {JumpArc(from, from + (height == 0 ? kHigh : height), to, kKnockback), way / kKnockback};
}

// In a city, a knockback is stopped by obstacles, and while the fighter rises also by higher ground. When the fighter
// falls, it lands on higher ground. Outside the city, the edge of the field stops the knockback.
bool Movement::canFlyTo(vec2 place, float height) const {
  if (fighter->isOutCity) return UnitPositions::isOnField(place);
  if (UnitPositions::isOpenField(*fighter)) return true;
  return PathGrid::current().canStand(place) &&
         (!flight_->arc.isRising(flight_->time) || groundAt(place) <= height + 0.01f);
}

void Movement::fly() {
  const float passed = World::current().clock.delta();
  const float height = flight_->arc.heightAt(flight_->time += passed);
  vec2 here = place();
  if (flight_->to) {
    here += flight_->speed * passed;
    if (glm::dot(*flight_->to - here, flight_->speed) <= 0) return land();
  } else {
    // Seconds. The flight ends a little before a wall, so that rounding can't move the fighter into the wall.
    constexpr float kHair = 0.002f;
    const vec2 next = here + flight_->speed * passed;
    if (canFlyTo(next, height) && canFlyTo(next + flight_->speed * kHair, height)) here = next;
    if (flight_->time >= kKnockback || (!flight_->arc.isRising(flight_->time) && height <= groundAt(here))) {
      PutAt(here);
      return land();
    }
  }
  const vec2 world = GridQueries::GameToWorldCoordinate(here);
  transform().setPosition({world.x, height, world.y});
}

void Movement::land() {
  const std::optional<vec2> to = flight_->to;
  flight_.reset();
  PutAt(to.value_or(place()));
  if (to) {
    fighter->callHook(&FighterPart::Jump, false);
    if (!path_.empty() && path_.back() == *to) path_.pop_back();
    return;
  }
  isHitBack = false;
  if (fighter->IsDie()) return;
  fighter->ResetAll();
  StandHere();
}

// --- Replays.

// If the fighter has almost reached the end of its current path, it first walks to that end.
void Movement::RecordMoveToPostion(vec2 position) {
  std::vector<vec2> way;
  if (!path_.empty() && isAlmostThere(*this, path_.front())) way.assign(path_.rbegin(), path_.rend());
  way.push_back(GridQueries::WorldToGameCoordinate(position));
  setPath(std::move(way));
}

void Movement::RecordMoveOver(vec2 position) {
  if (flight_ && flight_->to) land();  // in the recorded battle, the jump was already over
  PutAt(GridQueries::WorldToGameCoordinate(position));
  moveToRecordedPosition(*this);
  halt();
}

void Movement::SetRecordJump(const JumpRecord& record) {
  path_.clear();
  PutAt(GridQueries::WorldToGameCoordinate(record.pos));
  jumpTo(GridQueries::WorldToGameCoordinate(record.pos2));
}

const MemberTable<Movement> kMovement = {};

}  // namespace Ostra::GameBattle
