#pragma once

#include <atomic>

#include "objects/Component.h"
#include "values/Event.h"

namespace Ostra {

// Where time enters everything that is no component itself. Routines that outlive screens and scenes run on it, too.
class RunTimer : public Component {
public:
  static RunTimer& Instance();

  Event<> OnUpdate;             // each frame
  Event<float> OnSecondUpdate;  // when a second of the game clock has passed since the last time: how much it was
  Event<> OnFixedUpdate;        // each fixed step: none while the time scale is 0

  // As they were when the frame and the fixed step began. Any thread may read them.
  float NowTime() const { return nowTime_; }            // the game clock: follows the time scale
  float UnscaledTime() const { return unscaledTime_; }  // goes on regardless

  static float DeltaTime();
  static float UnscaledDeltaTime();
  static float FixedRunTime();
  static float FixedDeltaTime();

  bool IsUpdate = false;  // a battle is running

  void onCreated() override;
  void onFixedStep() override;
  void onFrame() override;

private:
  std::atomic<float> nowTime_ = 0, unscaledTime_ = 0;
  float lastSecondMarkTime_ = 0;
};

}  // namespace Ostra
