#include "fighters/Movement.h"

#include "fighters/ObstaclePaths.h"
#include "fighters/PathFindingAI.h"
#include "fighters/States.h"
#include "fighters/Targets.h"
#include "fighters/UnitPositions.h"
#include "ground/GroundCells.h"
#include "ground/PathGrid.h"
#include "match/BattleState.h"
#include "record/RecordedPlace.h"
#include "record/Recorder.h"
#include "world/World.h"

namespace Ostra::GameBattle {

namespace {

// Records store positions with limited precision. recordedWorld converts game coordinates to world coordinates in that
// precision. recorded returns game coordinates, and rounds them only if the battle is recorded or replayed.
vec3 recordedWorld(vec2 place) {
  const vec2 world = GroundCells::GameToWorldCoordinate(place);
  return asRecorded(vec3(world.x, 0, world.y));
}
vec2 recorded(vec2 place) {
  if (!isRecordedOrReplayed()) return place;
  const vec3 world = recordedWorld(place);
  return GroundCells::WorldToGameCoordinate({world.x, world.z});
}

vec3 onlyThousandths(vec3 v) { return {asRecorded(v.x), v.y, asRecorded(v.z)}; }

// Moves the fighter to the exact position that a record stores, so that its next steps are the same in a replay. The
// height stays if it would change by more than kStep: the rounded position may lie on a wall.
void settle(Movement& movement) {
  constexpr float kStep = 0.1f;
  const vec3 was = movement.transform().position();
  if (!isRecordedOrReplayed()) return movement.transform().setPosition(onlyThousandths(was));
  movement.PutAt(recorded(movement.place()));
  vec3 place = asRecorded(movement.transform().position());
  if (std::abs(place.y - was.y) > kStep) place.y = was.y;
  movement.transform().setPosition(place);
}

}  // namespace

vec2 Movement::place() const {
  const vec3 position = transform().position();
  return GroundCells::WorldToGameCoordinate({position.x, position.z});
}

float Movement::groundAt(vec2 place) const {
  return UnitPositions::isOpenField(*fighter) ? ground().OutSideMapCenter.y
                                              : GroundCells::SceneHeight() + PathGrid::heightAt(place);
}

void Movement::PutAt(vec2 place) {
  const vec2 world = GroundCells::GameToWorldCoordinate(place);
  transform().setPosition({world.x, groundAt(place), world.y});
}

bool Movement::hasRoom(vec2 beside) const {
  constexpr float kEven = 0.3f;
  const vec2 there = place() + beside;
  return UnitPositions::isOpenField(*fighter) ||
         (PathGrid::current().canStand(there) && std::abs(groundAt(there) - transform().position().y) < kEven);
}

// Checks canStand, because a skill may have moved the fighter into a building.
bool Movement::StandHere() {
  const vec2 here = place();
  if (UnitPositions::Instance().holds(*fighter, here)) return true;
  const bool isGround = UnitPositions::isOpenField(*fighter) || PathGrid::current().canStand(here);
  if (!isGround || !UnitPositions::Instance().isFree(here, *fighter)) return false;
  UnitPositions::Instance().take(*fighter, here);
  return true;
}

void Movement::StandAside() {
  if (StandHere()) return;
  if (const auto free = UnitPositions::Instance().near(place(), *fighter)) go(*free);
}

bool Movement::IsSameGrid() const { return !UnitPositions::Instance().isFree(place(), *fighter); }

// --- Destinations.

namespace {

// Returns true if the fighter is so close to a turn of its path that a replay walks there before it starts the next
// path: see RecordMoveToPostion.
bool isAlmostThere(const Movement& movement, vec2 place) {
  constexpr float kStep = 0.3f;  // cells; no fighter walks that far in one step
  return glm::distance(movement.place(), place) <= kStep;
}

// Records that the fighter leaves its path just before a turn. Without that record, a replay would walk to the turn
// first.
void leave(Movement& movement, vec2 turn) {
  if (!battleState().isRecorded || !movement.isMove || !isAlmostThere(movement, turn)) return;
  settle(movement);
  movement.fighter->AddEvent(
      RecordFactory::CreateMoverOverRecord(movement.fighter->GetRecordId(), movement.transform().position()));
}

}  // namespace

void Movement::follow(std::vector<vec2> way) {
  if (!way_.empty()) leave(*this, way_.back());
  std::ranges::reverse(way);
  for (vec2& turn : way) turn = recorded(turn);
  way_ = std::move(way);
  leg_.reset();
  isRough_ = isPassing_ = false;
}

void Movement::go(vec2 place) {
  UnitPositions::Instance().take(*fighter, place);
  follow(PathFindingAI::Instance().FindPathList(*fighter, this->place(), place));
}

// Jumps down from edges and high walls, if that is shorter than the stairs.
void Movement::goDown(vec2 place) {
  UnitPositions::Instance().take(*fighter, place);
  follow(ObstaclePaths::current().wayDown(this->place(), place, UnitPositions::Instance().others(*fighter)).turns);
  isRough_ = true;
}

// Returns true if there is a target but no path to it, or if the target has moved too far since the path was found.
bool Movement::needsWay() const {
  constexpr float kFarther = 0.25f;  // share of the distance to the target
  const Ref<Fighter> aim = fighter->targets->aim();
  if (!aim || way_.empty() || isStale_) return bool(aim);
  const vec2 now = aim->movement->place();
  return glm::distance(now, aimedAt_) > 0.5f + kFarther * glm::distance(now, place());
}

bool Movement::PathFinding() {
  if (!isWaiting_ && secondsToNextSearch_ <= 0 && isCanMove && needsWay()) {
    isWaiting_ = true;
    PathFindingAI::Instance().ask(this);
  }
  return IsHaveMovePath() || isWaiting_;
}

// If all places around the target are taken, the fighter takes another target that has a free place. If there is none,
// it waits behind the others. A taunted fighter keeps its target.
void Movement::findWay() {
  isWaiting_ = false;
  Ref<Fighter> aim = fighter->targets->aim();
  if (!aim || fighter->IsDie() || IsInAir()) return;
  const UnitPositions& places = UnitPositions::Instance();
  UnitPositions::AttackPlace attack = places.attackPlace(*fighter, *aim);
  if (attack.isCrowded && !fighter->states->isRidicule)
    if (const Ref<Fighter> another = fighter->targets->SearchAnother())
      if (const UnitPositions::AttackPlace free = places.attackPlace(*fighter, *another);
          free.place && !free.isCrowded) {
        fighter->targets->SetTarget(another, true);
        aim = another;
        attack = free;
      }
  isStale_ = false;
  aimedAt_ = aim->movement->place();
  const bool isOnMap = !UnitPositions::isOpenField(*fighter);
  if (attack.place) {
    const bool isFarBelow = isOnMap && groundAt(place()) > groundAt(*attack.place) + 0.5f;
    isFarBelow ? goDown(*attack.place) : go(*attack.place);
  } else if (isOnMap) {
    findRoughWay(*aim);
  }
  constexpr float kPatience = 0.5f;
  if (way_.empty() || attack.isCrowded) secondsToNextSearch_ = kPatience;
}

// Finds a path on which the fighter may jump over obstacles. If a building blocks it, the fighter attacks that building
// first.
void Movement::findRoughWay(const Fighter& aim) {
  const UnitPositions::AttackPlace attack =
      UnitPositions::Instance().attackPlace(*fighter, aim, UnitPositions::By::AnyWay);
  ObstaclePaths::Way way = ObstaclePaths::current().way(
      place(), attack.place.value_or(aim.movement->place()), UnitPositions::Instance().others(*fighter));
  follow(std::move(way.turns));
  isRough_ = true;
  const auto inTheWay = way.inTheWay ? way.inTheWay->object().componentBelow<Fighter>(Search::Active) : nullptr;
  if (inTheWay && inTheWay != Ref(aim)) {
    fighter->targets->SetAttackTarget(inTheWay);
    isStale_ = true;
  } else if (attack.place) {
    UnitPositions::Instance().take(*fighter, *attack.place);
  }
}

void Movement::SetTargetPos(vec3 position) {
  constexpr float kSame = 0.5f;
  const vec2 there = GroundCells::WorldToGameCoordinate({position.x, position.z});
  if (glm::distance(way_.empty() ? place() : way_.front(), there) < kSame) return;
  if (const auto free = UnitPositions::Instance().near(there, *fighter)) go(*free);
}

void Movement::Flee() {
  if (const Ref<Fighter> aim = fighter->targets->aim())
    SetTargetPos(2.0f * transform().position() - aim->transform().position());
}

void Movement::Xunluo() {
  constexpr float kNear = 3, kFar = 10, kShortPause = 0.5f, kLongPause = 2;
  if (!way_.empty() || pause_ > 0 || !isCanMove) return;
  if (!home_) home_ = place();
  const IAttackable* const building = fighter->fatherBuild.get();
  const vec2 home = building ? vec2(building->A, building->B) + vec2(building->gridW, building->gridH) * 0.5f : *home_;
  const bool isVillager = fighter->ObjType == BaseObject::Kind::People;  // villagers walk farther, without pauses
  const float reach = isVillager ? kFar : kNear;
  Random& random = Recorder::Instance().unrecorded();
  const vec2 offset = vec2(random.fraction(), random.fraction()) * 2.0f - 1.0f;
  pause_ = isVillager ? 0 : glm::mix(kShortPause, kLongPause, random.fraction());
  if (const auto free = UnitPositions::Instance().near(home + offset * reach, *fighter)) go(*free);
}

// Does nothing in a replay: the record stops the fighter, which may already be on its next path.
void Movement::ResetPath() {
  if (!battleState().IsRecording) halt();
}

void Movement::halt() {
  way_.clear();
  OnMoveOver();
}

// --- Movement.

void Movement::onUpdate() {
  constexpr float kTurn = 720;  // degrees per second
  const float passed = World::current().clock.delta();
  if (isCanMove && !fighter->IsDie()) {
    const vec2 here = place();
    const bool isOnItsWay = (isMove || yieldTime_ > 0) && !way_.empty();
    UnitPositions::Instance().note(*fighter, std::exchange(seen_, here), here, isOnItsWay ? heading() : vec2(0));
  }
  secondsToNextSearch_ = std::max(secondsToNextSearch_ - passed, 0.0f);
  if (way_.empty()) pause_ = std::max(pause_ - passed, 0.0f);
  if (flight_) fly();
  if (!look_) return;
  const float now = transform().localAngles().y, turn = std::remainder(*look_ - now, 360.0f), most = kTurn * passed;
  transform().setLocalAngles({0, now + std::clamp(turn, -most, most), 0});
  if (std::abs(turn) <= most) look_.reset();
}

vec2 Movement::heading() const {
  const vec2 ahead = way_.back() - place();
  return ahead == vec2(0) ? ahead : glm::normalize(ahead);
}

bool Movement::Move() {
  const float speed = MaxSpeed();
  if (way_.empty() || speed == 0 || fighter->states->IsFreeze()) {
    OnMoveOver();
    return false;
  }
  if (IsInAir()) return true;
  if (!battleState().IsRecording) {
    if (waits(speed)) return true;
    walkAround(speed);
  }
  if (leg_ != way_.back()) beginLeg();
  if (IsInAir()) return true;
  if (!std::exchange(isMove, true)) fighter->tell(&FighterPart::ActionMove, true);
  float step = speed * World::current().clock.delta();
  mileage_ += step;
  vec2 here = place();
  if (const vec2 ahead = way_.back() - here; ahead != vec2(0)) look_ = glm::degrees(std::atan2(ahead.x, ahead.y));
  while (step > 0 && !way_.empty()) {
    const vec2 ahead = way_.back() - here;
    const float length = glm::length(ahead);
    here = length > step ? here + ahead * (step / length) : way_.back();
    step -= length;
    if (step < 0) break;
    way_.pop_back();
    if (isRough_) break;            // may jump from here on
    if (!way_.empty()) beginLeg();  // the record needs the turn in this step
  }
  PutAt(here);
  return true;
}

constexpr float kThenGoes = 0.4f;  // seconds after waiting or swerving, before the fighter does either again

// Waits while another fighter walks close ahead in the same direction. Otherwise the fighters of a column would end up
// in one place.
bool Movement::waits(float speed) {
  yieldTime_ -= World::current().clock.delta();
  if (yieldTime_ <= -kThenGoes)
    if (const float tooNear = UnitPositions::Instance().missingDistanceAhead(*fighter, heading()); tooNear > 0)
      yieldTime_ = tooNear / speed;
  if (yieldTime_ > 0) OnMoveOver();
  return yieldTime_ > 0;
}

// Walks around a fighter that is in the way. If there is no room, searches for a new path. If there is no other path,
// the two fighters walk through each other.
void Movement::walkAround(float speed) {
  constexpr float kAhead = 0.5f, kSoon = 1.5f;  // seconds
  if (isRough_ || yieldTime_ > -kThenGoes) return;
  const vec2 here = place(), ahead = way_.back() - here;
  const float length = glm::length(ahead);
  if (length < 0.1f) return;
  const float seconds = way_.size() > 1 ? kAhead : std::min(kAhead, length / speed);
  const UnitPositions::Passing passing = UnitPositions::Instance().passing(*fighter, ahead * (speed / length), seconds);
  // Leaves out the place that the fighter already uses to pass another fighter.
  const size_t turns = way_.size() - (isPassing_ ? 1 : 0);
  for (size_t i = 0; i < passing.count; ++i)
    if (const vec2 aside = passing.places[i]; isWalkable(here, aside)) {
      if (turns > 0 && glm::dot(way_[turns - 1] - here, aside - here) <= 0) continue;
      const bool hasJustLeftIt = yieldTime_ > -kSoon && glm::dot(swerve_, aside - here) < 0;
      if (hasJustLeftIt) continue;
      size_t left = turns;  // skips turns that are behind the fighter when it has reached `aside`
      while (left > 0 && glm::dot(way_[left - 1] - aside, ahead) <= 0) --left;
      if (left == 0 || !isWalkable(aside, way_[left - 1])) continue;
      leave(*this, way_.back());
      way_.resize(left);
      way_.push_back(recorded(aside));
      beginLeg();
      isPassing_ = true;
      swerve_ = aside - here;
      yieldTime_ = 0;
      return;
    }
  if (passing.willCollide && secondsToNextSearch_ <= 0) {
    constexpr float kLooksAgain = 2;
    isStale_ = true;
    PathFinding();
    secondsToNextSearch_ = kLooksAgain;
  }
}

bool Movement::isWalkable(vec2 from, vec2 to) const {
  if (!UnitPositions::isOpenField(*fighter)) return PathGrid::current().isClear(from, to);
  return !fighter->isOutCity || (UnitPositions::isOnField(from) && UnitPositions::isOnField(to));
}

void Movement::beginLeg() {
  leg_ = way_.back();
  isPassing_ = false;
  if (isRough_ && !PathGrid::current().isClear(place(), *leg_)) return jumpTo(*leg_);
  fighter->AddEvent(RecordFactory::CreateMoveToRecord(
      fighter->GetRecordId(), toInt(transform().localAngles().y), recordedWorld(*leg_)));
}

void Movement::OnMoveOver() {
  if (!std::exchange(isMove, false)) return;
  leg_.reset();
  if (!isRecordedOrReplayed() || !IsInAir()) {  // in a recorded battle, the record contains the whole jump
    settle(*this);
    fighter->AddEvent(RecordFactory::CreateMoverOverRecord(fighter->GetRecordId(), transform().position()));
  }
  fighter->tell(&FighterPart::ActionMove, false);
}

void Movement::AdjustDirection(vec3 position) {
  const Ref<Object> ground = object().parent();  // the parent may be a tower, which is rotated itself
  const vec3 way = (ground ? ground->transform.toLocal(position) : position) - transform().localPosition();
  if (glm::length(vec2(way.x, way.z)) > 0.1f) look_ = glm::degrees(std::atan2(way.x, way.z));
}

void Movement::TurnToTarget() {
  if (const Ref<Fighter> aim = fighter->targets->aim()) AdjustDirection(aim->transform().position());
}

void Movement::OnDieEnter() {
  halt();
  UnitPositions::Instance().removeDead(*fighter, seen_);
}

void Movement::onDestroyed() { UnitPositions::Instance().removeDead(*fighter, seen_); }

// --- In the air.

void Movement::jumpTo(vec2 to) {
  constexpr float kSeconds = 0.5f, kOver = 1;  // height above the higher end of the jump
  if (isRecordedOrReplayed()) settle(*this);
  const float from = transform().position().y, there = groundAt(to), top = std::max(from, there) + kOver;
  const vec2 way = to - place();
  flight_ = {Arc(from, top, there, kSeconds), way / kSeconds, 0, to};
  look_ = glm::degrees(std::atan2(way.x, way.y));
  const auto whole = [](float height) { return toInt(height - GroundCells::SceneHeight()); };
  fighter->AddEvent(RecordFactory::CreateJumpRecord(fighter->GetRecordId(), transform().position(), recordedWorld(to),
      whole(from), whole(there), whole(top), kSeconds));
  fighter->tell(&FighterPart::Jump, true);
}

void Movement::HitBack(vec3 direction, float delay, float distance, float height, bool isRecord) {
  if ((battleState().IsRecording && !isRecord) || isHitBack || IsInAir() || !isCanCrash) return;
  settle(*this);
  direction = onlyThousandths(direction);
  for (float* const figure : {&delay, &distance, &height}) *figure = asRecorded(*figure);
  fighter->AddEvent(RecordFactory::CreateHitBackRecord(
      fighter->GetRecordId(), transform().position(), direction, false, delay, distance, height));
  UnitPositions::Instance().leave(*fighter);
  halt();
  isHitBack = true;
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

void Movement::startKnockback(vec2 direction, float distance, float height) {
  constexpr float kFar = 5, kHigh = 2, kSeconds = 1;
  const float from = transform().position().y, length = glm::length(direction);
  const vec2 ahead = length > 0 ? direction / length : vec2(0);
  flight_ = {Arc(from, from + (height == 0 ? kHigh : height), from, kSeconds),
      ahead * ((distance == 0 ? kFar : distance) / kSeconds)};
}

// Obstacles, and ground that is higher than the fighter flies, stop the flight. A fighter that flies off a terrace
// falls to the ground below.
bool Movement::canFlyTo(vec2 place, float height) const {
  if (fighter->isOutCity) return UnitPositions::isOnField(place);
  return UnitPositions::isOpenField(*fighter) ||
         (PathGrid::current().canStand(place) && groundAt(place) <= height + 0.01f);
}

void Movement::fly() {
  const float passed = World::current().clock.delta();
  const float height = flight_->arc.heightAt(flight_->time += passed);
  vec2 here = place();
  if (flight_->to) {
    here += flight_->speed * passed;
    if (glm::dot(*flight_->to - here, flight_->speed) <= 0) return land();
  } else {
    // Seconds: the flight ends a little before a wall, so that rounding for the record can't move the fighter into it.
    constexpr float kHair = 0.002f;
    const vec2 next = here + flight_->speed * passed;
    if (canFlyTo(next, height) && (!isRecordedOrReplayed() || canFlyTo(next + flight_->speed * kHair, height)))
      here = next;
    if (!flight_->arc.isRising(flight_->time) && height <= groundAt(here)) return land();
  }
  const vec2 world = GroundCells::GameToWorldCoordinate(here);
  transform().setPosition({world.x, height, world.y});
}

void Movement::land() {
  const std::optional<vec2> to = flight_->to;
  flight_.reset();
  PutAt(to.value_or(place()));
  if (to) {
    fighter->tell(&FighterPart::Jump, false);
    if (!way_.empty() && way_.back() == *to) way_.pop_back();
    return;
  }
  isHitBack = false;
  if (fighter->IsDie()) return;
  fighter->ResetAll();
  StandHere();
}

// --- Replays.

// If the fighter has almost reached the end of its path, it walks there first.
void Movement::RecordMoveToPostion(vec2 position) {
  std::vector<vec2> way;
  if (!way_.empty() && isAlmostThere(*this, way_.front())) way.assign(way_.rbegin(), way_.rend());
  way.push_back(GroundCells::WorldToGameCoordinate(position));
  follow(std::move(way));
}

void Movement::RecordMoveOver(vec2 position) {
  if (flight_ && flight_->to) land();  // the record of a jump's end comes with the landing
  PutAt(GroundCells::WorldToGameCoordinate(position));
  settle(*this);
  halt();
}

void Movement::SetRecordJump(const JumpRecord& record) {
  way_.clear();
  PutAt(GroundCells::WorldToGameCoordinate(record.pos));
  jumpTo(GroundCells::WorldToGameCoordinate(record.pos2));
}

const Described<Movement> kMovement = {};

}  // namespace Ostra::GameBattle
