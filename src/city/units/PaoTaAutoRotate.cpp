#include "units/PaoTaAutoRotate.h"

#include "units/SceneUnits.h"
#include "world/World.h"

namespace Ostra {

namespace {

constexpr float kRest = 2;  // seconds

}  // namespace

// At rest it points along -z.
float PaoTaAutoRotate::AngleTo(vec3 position) const {
  const Ref<Object> base = RotatePaoTa->parent();
  const vec3 way = base->transform.toLocal(position) - RotatePaoTa->transform.localPosition();
  return glm::degrees(std::atan2(-way.x, -way.z));
}

void PaoTaAutoRotate::turnTo(float angle, float seconds) {
  const float now = length_ > 0 ? glm::mix(from_, to_, glm::smoothstep(0.0f, length_, time_)) : to_;
  from_ = now;
  to_ = now + std::remainder(angle - now, 360.0f);  // the shorter way round
  time_ = 0;
  length_ = seconds;
}

void PaoTaAutoRotate::Aim(float angle) {
  constexpr float kQuick = 0.2f, kAbout = 10;  // degrees
  isThere_ = isAiming_ && std::abs(std::remainder(angle - aim_, 360.0f)) < kAbout;
  aim_ = angle;
  turnTo(angle, kQuick);
  isAiming_ = true;
}

void PaoTaAutoRotate::onUpdate() {
  constexpr int32_t kFarthest = 60;
  time_ += World::current().clock.delta();
  if (time_ < length_ + (isAiming_ ? kRest : 0)) return;
  isAiming_ = false;
  Random& random = SceneUnits::Instance()->random();
  const bool looksAround = random.whole(1, 10) <= 3;
  turnTo(looksAround ? static_cast<float>(random.whole(-kFarthest, kFarthest)) : to_, looksAround ? rTime : kRest);
}

void PaoTaAutoRotate::show(float sinceStep) {
  if (!RotatePaoTa || from_ == to_) return;
  const float time = time_ - (1 - sinceStep) * World::current().clock.fixedDelta();
  RotatePaoTa->transform.setLocalAngles({0, glm::mix(from_, to_, glm::smoothstep(0.0f, length_, time)), 0});
}

const Described<PaoTaAutoRotate> kPaoTaAutoRotate = Members<&PaoTaAutoRotate::RotatePaoTa, &PaoTaAutoRotate::rTime>{};

}  // namespace Ostra
