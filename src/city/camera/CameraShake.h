#pragma once

#include "ui/UTweener.h"

namespace Ostra {

// Shakes the camera up and down. The template contains the tweens for this movement.
class CameraShake : public Component {
public:
  float m_duration = 0.5f;  // seconds that a shake lasts if SetPlayShake gets no duration
  Ref<Object> m_mountPoint;

  // If `duration` or `off_y` is 0, uses the value from the template.
  void SetPlayShake(float delayTime, float duration, float off_y);
  void Stop();
  void Slow();

  void onCreated() override;

private:
  std::vector<Ref<UTweenPosition>> shakeAnims_;
  float old_off_y = 0;
};

}  // namespace Ostra
