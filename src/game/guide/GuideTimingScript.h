#pragma once

#include "core/Singletons.h"

namespace Ostra {

// Raises an event when the player has done nothing for a while, so that the guide can show the next step again. It
// lives until the client ends.
class GuideTimingScript : public ostra_util::Singleton<GuideTimingScript> {
public:
  Event<> OnAnyKeyDown;  // also raised when a battle starts
  // Raised when the player has pressed nothing for noOperationTime_, then every intervalTime_ until the next press.
  Event<> OnGuidePlay;

  void onCreated() override;
  void onFrame() override;

private:
  void restartCountdown();  // called for each press, and when a battle starts
  // The time starts again after a scene change. If the player was already reminded, the next reminder comes only after
  // a press.
  void handleOnPlaySwitchSceneAnimEnd() { time_ = IntervalTimer_ = 0; }

  int32_t noOperationTime_ = 0, intervalTime_ = 0;  // in seconds; intervalTime_ 0: reminds only once
  // Seconds since the last press, and since the last reminder; IntervalTimer_ 0: stopped.
  float time_ = 0, IntervalTimer_ = 0;
  bool isPlay_ = false;  // the player was reminded since the last press
  Subscription battleStarts_;
};

}  // namespace Ostra
