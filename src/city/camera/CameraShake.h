#pragma once

#include "ui/UTweener.h"

namespace Ostra {

// Shakes what hangs on its mount point up and down. The tweens below it do it; this gives them strength and time.
class CameraShake : public Component {
public:
  float m_duration = 0.5f;  // unless a shake says otherwise
  Ref<Object> m_mountPoint;

  void SetPlayShake(float delayTime, float duration, float off_y);  // 0: as the template has it
  void Stop();
  void Slow();

  void onCreated() override;

private:
  std::vector<Ref<UTweenPosition>> shakeAnims_;
  float old_off_y = 0;
};

}  // namespace Ostra
