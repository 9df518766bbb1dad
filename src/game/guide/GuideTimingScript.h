#pragma once

#include "core/Singletons.h"

namespace Ostra {

// Raises an event when the player has done nothing for a while, so that the guide can show the next step again. It
// lives until the client ends.
class GuideTimingScript : public ostra_util::Singleton<GuideTimingScript> {
public:
  Event<> OnAnyKeyDown;  // raised at each key press or touch, and when a battle starts
  // Raised when the player has pressed nothing for noOperationTime_, then every intervalTime_ until the next press.
  Event<> OnGuidePlay;

  void onCreated() override;
  void onFrame() override;

private:
  void restartCountdown();  // called for each press, and when a battle starts
  // After a scene change, the time until the first reminder starts again. If the player was already reminded, there is
  // no further reminder until the next key press or touch.
  void handleOnPlaySwitchSceneAnimEnd() { time_ = IntervalTimer_ = 0; }

  // Seconds until the first reminder; seconds between further reminders, 0: there are none.
  int32_t noOperationTime_ = 0, intervalTime_ = 0;
  // time_: seconds since the last press. IntervalTimer_: seconds since the last reminder; 0: there was none.
  float time_ = 0, IntervalTimer_ = 0;
  bool isPlay_ = false;  // the player was reminded since the last press
  Subscription battleStarts_;
};

}  // namespace Ostra
