#include "ui/widgets/NumDynamicChange.h"

#include <algorithm>

#include "core/OstraUtil.h"
#include "ui/widgets/NumHelper.h"

namespace Ostra {

void ValueChangeAnimation::onEnabled() {
  if (curState_ != NumDynamic::Prepare) return;
  OstraUtil::DelayTimeCall(2, this, [self = Ref<ValueChangeAnimation>(this)] {
    // If the component was disabled and enabled again, an earlier timer may already have ended this state.
    if (self->curState_ == NumDynamic::Prepare) self->curState_ = NumDynamic::CanPlay;
  });
}

void ValueChangeAnimation::onFrame() {
  if (curState_ == NumDynamic::Playing || !isChanged()) return;
  if (curState_ == NumDynamic::Prepare || !beginCount()) return storeValue();
  curState_ = NumDynamic::Playing;
  curChangeTimes_ = 0;
  changeTimes = std::max(changeTimes, 1);
  const float interval = changeSeconds / static_cast<float>(changeTimes);
  callLater("changeStep", interval, interval);
}

void ValueChangeAnimation::changeStep() {
  if (++curChangeTimes_ < changeTimes) return showStep(curChangeTimes_);
  cancelCalls("changeStep");
  curState_ = NumDynamic::CanPlay;
  endCount();
  // The value may have changed again during the animation. Then the next animation must start now, or the new value
  // would be visible for a moment.
  onFrame();
}

void NumDynamicChange::onStart() {
  if (object().name == "Text_CurFood" || object().name == "Text_CurGold") IsToM = true;
  Text_Self = Text_TextNum ? Text_TextNum : component<Text>();
  if (Text_Self) copyText();
  if (Image_Icon) addIconScale();
}

void NumDynamicChange::copyText() {
  const Ref<Object> copy = instantiate(Text_Self->object(), Text_Self->object());
  if (const Ref<NumDynamicChange> own = copy->component<NumDynamicChange>()) destroyNow(own);
  copy->setActive(false);
  copy->transform.setLocalScale(vec3(1));
  RectTransform& place = RectTransform::of(*copy);
  place.setAnchors(vec2(0.5f), vec2(0.5f));
  place.setPivot(vec2(0.5f));
  place.setSizeDelta(RectTransform::of(object()).size());
  copy->transform.setLocalPosition(vec3(0));
  Text_Clone = copy->component<Text>();
}

void NumDynamicChange::addIconScale() {
  IconScale = Image_Icon->object().add<UTweenScale>();
  IconScale->from = vec3(1.3f);
  IconScale->to = vec3(1);
  IconScale->m_duration = changeSeconds;
  IconScale->m_ignoreTimeScale = true;
  // The icon swings between larger and smaller sizes until it has its normal size again.
  IconScale->curve.keys = {{0, 0}, {0.1f, 2}, {0.25f, 0.25f}, {0.4f, 1.75f}, {0.6f, 0.5f}, {0.8f, 1.25f}, {1, 1}};
}

bool NumDynamicChange::isChanged() const { return Text_Self && Text_Clone && Text_Self->text != curNum; }

void NumDynamicChange::storeValue() { curNum = Text_Self->text; }

bool NumDynamicChange::beginCount() {
  const auto from = NumHelper::ToNumberInt(curNum), to = NumHelper::ToNumberInt(Text_Self->text);
  if (!from || !to) return false;
  goalNum = Text_Self->text;
  from_ = *from;
  changeNum = (static_cast<float>(*to) - static_cast<float>(*from)) / static_cast<float>(std::max(changeTimes, 1));
  Text_Clone->text = curNum;
  Text_Clone->color = Text_Self->color;
  Text_Clone->object().setActive(true);
  Text_Self->color.a = 0;
  if (IconScale) IconScale->Play();
  return true;
}

void NumDynamicChange::showStep(int32_t step) {
  if (!Text_Clone) return;
  const int32_t value = toInt(static_cast<float>(from_) + changeNum * static_cast<float>(step));
  Text_Clone->text = IsToM ? NumHelper::ToNumberString(static_cast<float>(value)) : std::to_string(value);
}

void NumDynamicChange::endCount() {
  curNum = goalNum;
  if (IconScale) {
    IconScale->Stop();
    IconScale->SetScale(vec3(1));
  }
  if (!Text_Self || !Text_Clone) return;
  Text_Clone->text = goalNum;
  Text_Self->color = Text_Clone->color;
  Text_Clone->object().setActive(false);
}

float SliderDynamicChange::curProgress() const { return Image_Bar ? Image_Bar->fillAmount : Slider_Bar->value(); }

void SliderDynamicChange::setCurProgress(float progress) {
  if (Image_Bar)
    Image_Bar->fillAmount = progress;
  else if (Slider_Bar)
    Slider_Bar->setValue(progress);
}

bool SliderDynamicChange::beginCount() {
  goalNum = curProgress();
  const float end = JustRise && curNum > goalNum ? goalNum + 1 : goalNum;
  changeNum = (end - curNum) / static_cast<float>(std::max(changeTimes, 1));
  setCurProgress(curNum);
  if (Image_Full) Image_Full->object().setActive(false);
  if (HideUnit) HideUnit->alpha = 0;
  return true;
}

void SliderDynamicChange::showStep(int32_t step) {
  const float value = curNum + static_cast<float>(step) * changeNum;
  setCurProgress(value > 1 ? value - 1 : value);
}

void SliderDynamicChange::endCount() {
  setCurProgress(goalNum);
  curNum = goalNum;
  if (HideUnit) HideUnit->alpha = 1;
  if (Image_Full) Image_Full->object().setActive(goalNum >= 1);
}

const MemberTable<ValueChangeAnimation> ValueChangeAnimation::kMembers = Members<&ValueChangeAnimation::changeSeconds,
    &ValueChangeAnimation::changeTimes, &ValueChangeAnimation::changeStep>{};

const MemberTable<NumDynamicChange, ValueChangeAnimation> kNumDynamicChange =
    Members<&NumDynamicChange::Text_TextNum, &NumDynamicChange::Image_Icon, &NumDynamicChange::IsToM>{};

const MemberTable<SliderDynamicChange, ValueChangeAnimation> kSliderDynamicChange =
    Members<&SliderDynamicChange::Image_Bar, &SliderDynamicChange::Slider_Bar, &SliderDynamicChange::Image_Full,
        &SliderDynamicChange::HideUnit, &SliderDynamicChange::JustRise>{};

}  // namespace Ostra
