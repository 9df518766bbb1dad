#include "ui/widgets/ScrollNumberAnim.h"

#include "core/EventHelper.h"
#include "core/FormatText.h"
#include "core/GameColors.h"
#include "ui/UTweener.h"

namespace Ostra {

void ScrollNumberAnim::Begin(float startNumber, float endNumber, float time, std::string strExt, Callback<> playEnd,
    Callback<float> stepFunc, bool isUpdateText) {
  CurNumber = startNumber;
  StartPlay(endNumber, time);
  StrExt = std::move(strExt);
  PlayEnd = std::move(playEnd);
  StepFunc = std::move(stepFunc);
  IsUpdateText = isUpdateText;
}

void ScrollNumberAnim::StartPlay(float endNumber, float time) {
  EndNumber = endNumber;
  SubNumber = (endNumber - CurNumber) * static_cast<float>(NumberDecimal);
  PlayTime = time;
  IsUpdateText = true;
  IsStart = true;
}

void ScrollNumberAnim::onFrame() {
  const FrameClock& clock = World::current().clock;
  if (!IsStart || clock.timeScale() == 0) return;
  int32_t steps = toInt(SubNumber / PlayTime * clock.delta());
  if (steps == 0) steps = (SubNumber > 0) - (SubNumber < 0);
  CurNumber += static_cast<float>(steps) / static_cast<float>(NumberDecimal);
  if (steps > 0 ? CurNumber >= EndNumber : steps < 0 && CurNumber <= EndNumber) {
    CurNumber = EndNumber;
    EventHelper::Do(PlayEnd);
    if (IsEndDestory) destroy(this);
  }
  EventHelper::Do(StepFunc, CurNumber);
  if (!IsUpdateText) return;
  if (const Ref<Text> text = component<Text>())
    text->text = StrStart + (NumberModFn ? NumberModFn(CurNumber) : std::to_string(toInt(CurNumber))) + StrExt;
}

void ScrollNumberChangeAnim::play(float endNumber, float time, void (ScrollNumberChangeAnim::*setAtOnce)(float)) {
  if (CurNumber == endNumber) return;
  if (!object().activeInTree()) {
    (this->*setAtOnce)(endNumber);
    return ChangeEnd();
  }
  IsEndDestory = false;
  StartPlay(endNumber, time);
  ShowChange();
}

void ScrollNumberChangeAnim::set(float value, const std::string& shown) {
  IsStart = IsEndDestory = false;
  CurNumber = EndNumber = value;
  if (const Ref<Text> text = component<Text>()) text->text = StrStart + shown + StrExt;
}

void ScrollNumberChangeAnim::SetCurNumber(float value) {
  set(value, NumberModFn ? NumberModFn(value) : numberText(value));
}

void ScrollNumberChangeAnim::SetCurNumPercent(float value) {
  set(value, (NumberModFn ? NumberModFn(value * 100) : formatText("{0:0.0}", {value * 100})) + "%");
}

void ScrollNumberChangeAnim::ShowChange() {
  if (!Text_Change) return;
  if (const Ref<UTweenAlpha> fading = Text_Change->component<UTweenAlpha>())
    fading->onFinished = Callback<>(this, &ScrollNumberChangeAnim::ChangeEnd);
  const float change = SubNumber / static_cast<float>(NumberDecimal);
  if (change == 0) return;
  const std::string shown = NumberModFn ? NumberModFn(change) : numberText(change);
  Text_Change->text = change > 0 ? "+" + shown : StrStart + shown + StrExt;
  Text_Change->color = change > 0 ? *GameUtility::ColorGreen : *GameUtility::ColorRed;
  Text_Change->object().setActive(true);
}

void ScrollNumberChangeAnim::ChangeEnd() {
  if (Text_Change) Text_Change->object().setActive(false);
}

const MemberTable<ScrollNumberAnim> kScrollNumberAnim =
    Members<&ScrollNumberAnim::CurNumber, &ScrollNumberAnim::EndNumber, &ScrollNumberAnim::SubNumber,
        &ScrollNumberAnim::PlayTime, &ScrollNumberAnim::NumberDecimal, &ScrollNumberAnim::StrExt,
        &ScrollNumberAnim::StrStart, &ScrollNumberAnim::NumberModFn, &ScrollNumberAnim::PlayEnd,
        &ScrollNumberAnim::StepFunc, &ScrollNumberAnim::IsUpdateText, &ScrollNumberAnim::IsEndDestory,
        &ScrollNumberAnim::IsStart, &ScrollNumberAnim::Begin, &ScrollNumberAnim::StartPlay>{};

const MemberTable<ScrollNumberChangeAnim, ScrollNumberAnim> kScrollNumberChangeAnim =
    Members<&ScrollNumberChangeAnim::Text_Change, &ScrollNumberChangeAnim::StartPlayAnim,
        &ScrollNumberChangeAnim::StartPlayAnimPercent, &ScrollNumberChangeAnim::SetCurNumber,
        &ScrollNumberChangeAnim::SetCurNumPercent, &ScrollNumberChangeAnim::ShowChange,
        &ScrollNumberChangeAnim::ChangeEnd>{};

}  // namespace Ostra
