#pragma once

#include <atomic>

#include "objects/Component.h"
#include "world/Event.h"

namespace Ostra {

// Provides frame events to classes that aren't components, and runs routines that must survive screens and scenes.
class RunTimer : public Component {
public:
  static RunTimer& Instance();

  Event<> OnUpdate;  // raised in each frame
  // Raised about once a second of the game clock. The argument is the number of seconds since the event was last
  // raised, at least 1. The first time, it is the time on the game clock.
  Event<float> OnSecondUpdate;
  Event<> OnFixedUpdate;  // raised in each fixed step; there are no fixed steps while the time scale is 0

  // Can be read from any thread.
  // The game clock of this frame, which follows the time scale. In fixed steps, that of the previous frame.
  float NowTime() const { return nowTime_; }
  // The time of the last frame with a fixed step, independent of the time scale. It stands still while the time scale
  // is 0, because there are no fixed steps then.
  float UnscaledTime() const { return unscaledTime_; }

  static float DeltaTime();
  static float UnscaledDeltaTime();
  static float FixedRunTime();
  static float FixedDeltaTime();

  bool IsUpdate = false;  // true from the start of a battle until the player leaves its scene

  void onCreated() override;
  void onFixedStep() override;
  void onFrame() override;

private:
  std::atomic<float> nowTime_ = 0, unscaledTime_ = 0;
  float lastSecondMarkTime_ = 0;
};

}  // namespace Ostra
