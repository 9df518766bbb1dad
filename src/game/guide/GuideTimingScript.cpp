#include "guide/GuideTimingScript.h"

#include "app/Input.h"
#include "core/EventHelper.h"
#include "tables/Globals.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {

void GuideTimingScript::onCreated() {
  Singleton::onCreated();
  noOperationTime_ = Globals::number("PROMPT_EFFECT_NO_OPERATION_TIME");
  intervalTime_ = Globals::number("PROMPT_EFFECT_INTERVAL_TIME");
  screens().OnPlaySwitchSceneAnimEnd += {this, &GuideTimingScript::handleOnPlaySwitchSceneAnimEnd};
}

void GuideTimingScript::onFrame() {
  const float passed = World::current().clock.delta();
  time_ += passed;
  if (IntervalTimer_ > 0) IntervalTimer_ += passed;
  const bool isDue = isPlay_ ? intervalTime_ > 0 && toInt(IntervalTimer_) >= intervalTime_
                             : time_ >= static_cast<float>(noOperationTime_);
  if (isDue) {
    isPlay_ = true;
    IntervalTimer_ = passed;
    EventHelper::Do(OnGuidePlay);
  }
  if (!service<Input>().anyPressed()) return;
  time_ = IntervalTimer_ = 0;
  isPlay_ = false;
  EventHelper::Do(OnAnyKeyDown);
}

const MemberTable<GuideTimingScript> kGuideTimingScript = {
    {"Instance", &GuideTimingScript::Instance},
    Members<&GuideTimingScript::OnAnyKeyDown, &GuideTimingScript::OnGuidePlay>{},
};

}  // namespace Ostra
