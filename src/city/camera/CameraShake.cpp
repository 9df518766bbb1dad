#include "camera/CameraShake.h"

namespace Ostra {

void CameraShake::onCreated() {
  shakeAnims_ = object().componentsBelow<UTweenPosition>(Search::All);
  if (!shakeAnims_.empty()) old_off_y = shakeAnims_[0]->from.y;
  Stop();
}

void CameraShake::SetPlayShake(float delayTime, float duration, float off_y) {
  if (shakeAnims_.empty()) return;
  if (duration == 0) duration = m_duration;
  if (off_y == 0) off_y = old_off_y;
  for (size_t i = 0; i < shakeAnims_.size(); ++i) {
    UTweenPosition& tween = *shakeAnims_[i];
    tween.from.y = i < 2 ? off_y : -off_y;
    tween.to.y = -tween.from.y;
    tween.m_delay = delayTime;
    tween.SetBackward(false);
    tween.Play();
  }
  cancelCalls();
  // The shake becomes weaker twice before it ends.
  callLater("Slow", duration - 0.2f + delayTime);
  callLater("Slow", duration - 0.1f + delayTime);
  callLater("Stop", duration + delayTime);
}

void CameraShake::Stop() {
  for (const Ref<UTweenPosition>& tween : shakeAnims_) {
    tween->setEnabled(false);
    tween->transform().setLocalPosition(vec3(0));
  }
}

void CameraShake::Slow() {
  for (const Ref<UTweenPosition>& tween : shakeAnims_) {
    tween->from.y *= 0.6f;
    tween->to.y *= 0.6f;
  }
}

const MemberTable<CameraShake> kCameraShake =
    Members<&CameraShake::m_duration, &CameraShake::m_mountPoint, &CameraShake::Slow, &CameraShake::Stop>{};

}  // namespace Ostra
