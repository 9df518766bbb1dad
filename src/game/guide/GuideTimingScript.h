#pragma once

#include "core/Singletons.h"

namespace Ostra {

// Notices who does nothing for a while: he is shown again what comes next. It lives as long as the game.
class GuideTimingScript : public ostra_util::Singleton<GuideTimingScript> {
public:
  Event<> OnAnyKeyDown;
  Event<> OnGuidePlay;  // after so many seconds without a press, and then again and again until the next one

  void onCreated() override;
  void onFrame() override;

private:
  void beginAnew();  // with a press, or a fight: until then there was nothing to do
  // Who was reminded while a scene loaded, could do nothing: he isn't again, until he has pressed something.
  void handleOnPlaySwitchSceneAnimEnd() { time_ = IntervalTimer_ = 0; }

  int32_t noOperationTime_ = 0, intervalTime_ = 0;  // seconds; the second may be 0: only once
  float time_ = 0, IntervalTimer_ = 0;              // since the last press, and since it was raised; 0: it rests
  bool isPlay_ = false;                             // raised since the last press
  Subscription fights_;
};

}  // namespace Ostra
