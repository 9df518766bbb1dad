#include "units/PaoTaAutoRotate.h"

#include "units/SceneUnits.h"
#include "world/World.h"

namespace Ostra {

void PaoTaAutoRotate::onUpdate() {
  constexpr int32_t kFarthest = 60;
  constexpr float kRest = 2;
  time_ += World::current().clock.delta();
  if (time_ < length_) return;
  Random& random = SceneUnits::Instance()->random();
  const bool looksAround = random.whole(1, 10) <= 3;
  time_ = 0;
  length_ = looksAround ? rTime : kRest;
  from_ = to_;
  if (looksAround) to_ = static_cast<float>(random.whole(-kFarthest, kFarthest));
}

void PaoTaAutoRotate::show(float sinceStep) {
  if (!RotatePaoTa || from_ == to_) return;
  const float time = time_ - (1 - sinceStep) * World::current().clock.fixedDelta();
  RotatePaoTa->transform.setLocalAngles({0, glm::mix(from_, to_, glm::smoothstep(0.0f, length_, time)), 0});
}

const Described<PaoTaAutoRotate> kPaoTaAutoRotate = Members<&PaoTaAutoRotate::RotatePaoTa, &PaoTaAutoRotate::rTime>{};

}  // namespace Ostra
