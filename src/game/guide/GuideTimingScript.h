#pragma once

#include "core/Singletons.h"

namespace Ostra {

// Raises an event when the player has done nothing for a while, so that the guide can show the next step again. It
// lives until the client ends.
class GuideTimingScript : public ostra_util::Singleton<GuideTimingScript> {
public:
  Event<> OnAnyKeyDown;  // raised at each key press or touch
  // Raised when the player has done nothing for noOperationTime_. While the player does nothing, the event is raised
  // again every intervalTime_.
  Event<> OnGuidePlay;

  void onCreated() override;
  void onFrame() override;

private:
  // Resets the timers, so that OnGuidePlay isn't raised right after a scene change. If it was already raised, it isn't
  // raised again until the next key press or touch.
  void handleOnPlaySwitchSceneAnimEnd() { time_ = IntervalTimer_ = 0; }

  // noOperationTime_: seconds until the first OnGuidePlay. intervalTime_: seconds until OnGuidePlay is raised again;
  // 0: it isn't raised again.
  int32_t noOperationTime_ = 0, intervalTime_ = 0;
  // time_: seconds since the last key press, touch or scene change. IntervalTimer_: seconds since the last OnGuidePlay;
  // 0: the timer is stopped.
  float time_ = 0, IntervalTimer_ = 0;
  bool isPlay_ = false;  // OnGuidePlay was raised since the last key press or touch
};

}  // namespace Ostra
