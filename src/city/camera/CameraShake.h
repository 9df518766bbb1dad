#pragma once

#include "ui/UTweener.h"

namespace Ostra {

// Shakes the children of its mount point up and down. The tweens below this object do the movement; this class sets
// their strength and duration.
class CameraShake : public Component {
public:
  float m_duration = 0.5f;  // default, in seconds
  Ref<Object> m_mountPoint;

  void SetPlayShake(float delayTime, float duration, float off_y);  // duration or off_y 0: value from the template
  void Stop();
  void Slow();

  void onCreated() override;

private:
  std::vector<Ref<UTweenPosition>> shakeAnims_;
  float old_off_y = 0;
};

}  // namespace Ostra
