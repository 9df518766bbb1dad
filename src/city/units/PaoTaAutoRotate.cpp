#include "units/PaoTaAutoRotate.h"

#include "animation/Animation.h"
#include "units/SceneUnits.h"
#include "world/World.h"

namespace Ostra {

namespace {

constexpr float kRest = 2;  // seconds for which the gun rests

}  // namespace

// At rest, the gun points along -z.
PaoTaAutoRotate::TurnAndTilt PaoTaAutoRotate::AngleTo(vec3 position, float distance) const {
  const Ref<Object> base = RotatePaoTa->parent();
  const vec3 way = base->transform.toLocal(position) - RotatePaoTa->transform.localPosition();
  TurnAndTilt angles{glm::degrees(std::atan2(-way.x, -way.z))};
  if (!Barrel || rotateType == RotateType::none) return angles;
  // Computes the tilt from the position at rest. The displayed rotation must not affect a battle.
  const float down = Barrel->transform.localPosition().y - way.y;
  const float tilt = rotateType == RotateType::horizon ? glm::degrees(std::atan2(down, glm::length(vec2(way.x, way.z))))
                                                       : downRoate * distance;
  angles.tilt = std::clamp(tilt, upRoate, downRoate);
  return angles;
}

PaoTaAutoRotate::TurnAndTilt PaoTaAutoRotate::at(float time) const {
  const float share = turnSeconds_ > 0 ? glm::smoothstep(0.0f, turnSeconds_, time) : 1;
  return {glm::mix(from_.turn, to_.turn, share), glm::mix(from_.tilt, to_.tilt, share)};
}

void PaoTaAutoRotate::turnTo(TurnAndTilt angles, float seconds) {
  from_ = at(time_);
  // Turns in the direction of the smaller angle.
  to_ = {from_.turn + std::remainder(angles.turn - from_.turn, 360.0f), angles.tilt};
  time_ = 0;
  turnSeconds_ = seconds;
}

void PaoTaAutoRotate::Aim(TurnAndTilt angles) {
  constexpr float kAbout = 10;  // degrees within which two directions count as about the same
  isSameDirection_ = isAiming_ && std::abs(std::remainder(angles.turn - lastDirection_, 360.0f)) < kAbout;
  lastDirection_ = angles.turn;
  turnTo(angles, rTime);
  isAiming_ = true;
}

void PaoTaAutoRotate::Fire() {
  const Ref<Animation> shot = Barrel ? Barrel->component<Animation>() : nullptr;
  if (!shot) return;
  shot->stop();
  shot->play();
}

void PaoTaAutoRotate::LookAround(Random& random) {
  constexpr int32_t kFarthest = 60;
  isAiming_ = false;
  const bool rests = random.whole(1, 10) > 3;
  if (rests)
    turnTo(to_, kRest);
  else
    turnTo({static_cast<float>(random.whole(-kFarthest, kFarthest))}, rTime);
}

void PaoTaAutoRotate::onUpdate() {
  lastStep_ = World::current().clock.delta();
  time_ += lastStep_;
  if (looksAround && time_ >= turnSeconds_ + (isAiming_ ? kRest : 0)) LookAround(SceneUnits::Instance()->random());
}

void PaoTaAutoRotate::show(float sinceStep) {
  if (!RotatePaoTa || (from_.turn == to_.turn && from_.tilt == to_.tilt)) return;
  const TurnAndTilt now = at(time_ - (1 - sinceStep) * lastStep_);
  RotatePaoTa->transform.setLocalAngles({0, now.turn, 0});
  if (Barrel) Barrel->transform.setLocalAngles({-now.tilt, 0, 0});
}

using RotateType = PaoTaAutoRotate::RotateType;
const EnumTable<RotateType> kRotateType = Members<RotateType::none, RotateType::horizon, RotateType::parabola>{};
const MemberTable<PaoTaAutoRotate> kPaoTaAutoRotate = Members<&PaoTaAutoRotate::RotatePaoTa, &PaoTaAutoRotate::Barrel,
    &PaoTaAutoRotate::rotateType, &PaoTaAutoRotate::upRoate, &PaoTaAutoRotate::downRoate, &PaoTaAutoRotate::rTime>{};

}  // namespace Ostra
