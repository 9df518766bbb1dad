#include "ui/effects/InterfaceAnimations.h"

#include <algorithm>

#include "animation/Tween.h"
#include "tables/PeriodUpdater.h"
#include "ui/widgets/ScrollNumberAnim.h"

namespace Ostra {

void CSSUIFade::SetFade(Ref<Object> obj, Callback<> funcIn, Callback<> funcOut, float fadeInTime, float fadeOutTime) {
  FadeObject = obj;
  OnFadeInOver = std::move(funcIn);
  OnFadeOutOver = std::move(funcOut);
  SetFadeTime(fadeInTime, fadeOutTime);
}

void CSSUIFade::SetFadeFunc() {
  SetFade(object(), {this, &CSSUIFade::OnDefaultFadeInOver}, {this, &CSSUIFade::OnDefaultFadeOutOver}, TimeFadeIn,
      TimeFadeOut);
}

void CSSUIFade::SetFadeTime(float fadeInTime, float fadeOutTime) {
  TimeFadeIn = fadeInTime;
  TimeFadeOut = fadeOutTime;
}

void CSSUIFade::FadeIn(float fadeInTime) {
  TimeFadeIn = fadeInTime;
  FadeIn();
}

void CSSUIFade::FadeOut(float fadeOutTime) {
  TimeFadeOut = fadeOutTime;
  FadeOut();
}

void CSSUIFade::fade(Ref<Object> target, float time, const Callback<>& over, bool shows) {
  Tween move = moveTo(*FadeUI, target->transform.position(), time);
  if (over && FadeObject) {
    isFade_ = true;
    move.then(over);
  } else {
    isShowFormation_ = shows;
  }
}

void CSSUIFade::ResetOut() {
  FadeUI->transform.setPosition(FadeOutTarget->transform.position());
  OnFadeOutOver();
  isShowFormation_ = false;
}

void FlashIcon::onFrame() {
  if (!sprite_) return;
  const float part = timeDur > 0 ? std::clamp(nowTime_ / timeDur, 0.0f, 1.0f) : 1;
  sprite_->color = {1, 1, 1, isFading_ ? 1 - part / 2 : 0.5f + part / 2};
  nowTime_ += World::current().clock.delta();
  if (nowTime_ < timeDur) return;
  nowTime_ = 0;
  isFading_ = !isFading_;
}

void FlashIcon::Reset() {
  if (sprite_) sprite_->color = Color();
}

void FlashIcon::SetDisable(bool is_disable) {
  const Color color = is_disable ? Color{0.3f, 0.3f, 0.3f} : Color();
  const Ref<Object> row = object().parent() ? object().parent() : Ref<Object>(object());
  for (const Ref<Image>& image : row->componentsBelow<Image>(Search::Active)) image->color = color;
}

Routine TempDisappear::disappear() {
  co_await seconds(2);
  for (const Ref<Object>& child : object().children()) child->setActive(false);
}

void UIAnimHelper::PlayScrollNumberAnim(Ref<Object> obj, float startNumber, float endNumber, float time,
    std::string strExt, Callback<> playEnd, Callback<float> stepFunc, bool isUpdateText) {
  obj->add<ScrollNumberAnim>()->Begin(
      startNumber, endNumber, time, std::move(strExt), std::move(playEnd), std::move(stepFunc), isUpdateText);
}

void UIAnimHelper::PeriodUpdater(
    Ref<Object> go, int32_t periodNumber, float needTime, Callback<int32_t> updateFn, float delayTime) {
  go->add<Ostra::PeriodUpdater>()->Begin(periodNumber, needTime, delayTime, std::move(updateFn));
}

struct NumberAnimations {};

// Scripts call these functions through native.NumberAnimations.
const MemberTable<NumberAnimations> kNumberAnimations =
    Members<&UIAnimHelper::PlayScrollNumberAnim, &UIAnimHelper::PeriodUpdater>{};

const MemberTable<CSSUIFade> kCSSUIFade = Members<&CSSUIFade::FadeUI, &CSSUIFade::FadeInTarget,
    &CSSUIFade::FadeOutTarget, &CSSUIFade::FadeObject, &CSSUIFade::TimeFadeIn, &CSSUIFade::TimeFadeOut,
    taking<>(&CSSUIFade::FadeIn), taking<float>(&CSSUIFade::FadeIn), taking<>(&CSSUIFade::FadeOut),
    taking<float>(&CSSUIFade::FadeOut), &CSSUIFade::SetFadeInInitTranform, &CSSUIFade::CheckFade, &CSSUIFade::CheckShow,
    &CSSUIFade::SetFadeFunc, &CSSUIFade::SetFadeInTime, &CSSUIFade::SetFadeOutTime, &CSSUIFade::SettFadeOutInitTranform,
    &CSSUIFade::ResetOut>{};

const MemberTable<FlashIcon> kFlashIcon = Members<&FlashIcon::timeDur, &FlashIcon::Reset, &FlashIcon::SetDisable>{};

const MemberTable<TempDisappear> kTempDisappear = {};

}  // namespace Ostra
