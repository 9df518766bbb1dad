#pragma once

#include "canvas/Image.h"
#include "drawing/ParticleSystem.h"

// Small animations for parts of the interface.
namespace Ostra {

// Moves a panel between its visible and its hidden position.
class CSSUIFade : public Component {
public:
  Ref<Object> FadeUI;  // the panel that moves
  Ref<Object> FadeInTarget, FadeOutTarget;
  // After an animation, OnFadeInOver and OnFadeOutOver are only called if this isn't null. It can be any object.
  Ref<Object> FadeObject;
  Callback<> OnFadeInOver, OnFadeOutOver;
  float TimeFadeIn = 0.3f, TimeFadeOut = 0.3f;

  CSSUIFade() = default;
  CSSUIFade(const CSSUIFade&) = delete;

  void SetFade(Ref<Object> obj, Callback<> funcIn, Callback<> funcOut, float fadeInTime, float fadeOutTime);
  // Replaces both callbacks, so that CheckShow() changes at the end of each animation instead of its start.
  void SetFadeFunc();
  void SetFadeTime(float fadeInTime, float fadeOutTime);
  void SetFadeInTime(float time) { TimeFadeIn = time; }
  void SetFadeOutTime(float time) { TimeFadeOut = time; }

  void FadeIn() { fade(FadeInTarget, TimeFadeIn, OnFadeInOver, true); }
  void FadeIn(float fadeInTime);
  void FadeOut() { fade(FadeOutTarget, TimeFadeOut, OnFadeOutOver, false); }
  void FadeOut(float fadeOutTime);
  void ResetOut();  // moves the panel to its hidden position at once, and calls OnFadeOutOver
  void SetFadeInInitTranform() { transform().setPosition(FadeOutTarget->transform.position()); }
  void SettFadeOutInitTranform() { transform().setPosition(FadeInTarget->transform.position()); }
  void OnDefaultFadeInOver() { isShowFormation_ = true; }
  void OnDefaultFadeOutOver() { isShowFormation_ = false; }

  // False until the first animation that calls a callback at its end. From its start on, always true.
  bool CheckFade() const { return isFade_; }
  bool CheckShow() const { return isShowFormation_; }

private:
  void fade(Ref<Object> target, float time, const Callback<>& over, bool shows);

  bool isFade_ = false;
  bool isShowFormation_ = false;
};

// Lets an image pulse between half and full opacity.
class FlashIcon : public Component {
public:
  float timeDur = 1;  // seconds from half to full opacity; the way back takes as long

  void Reset();
  void SetDisable(bool is_disable);  // true: darkens all active images below the parent; false: makes them white

  void onStart() override { sprite_ = component<Image>(); }
  void onFrame() override;

private:
  Ref<Image> sprite_;
  float nowTime_ = 0;
  bool isFading_ = false;  // true: the opacity decreases
};

// Hides its children two seconds after the start.
class TempDisappear : public Component {
public:
  void onStart() override { start(disappear()); }

private:
  Routine disappear();
};

// These functions add a component to an object. PlayScrollNumberAnim() animates a number. PeriodUpdater() calls a
// function several times.
namespace UIAnimHelper {

void PlayScrollNumberAnim(Ref<Object> obj, float startNumber, float endNumber, float time, std::string strExt,
    Callback<> playEnd, Callback<float> stepFunc, bool isUpdateText);
void PeriodUpdater(
    Ref<Object> go, int32_t periodNumber, float needTime, Callback<int32_t> updateFn, float delayTime = 0);

}  // namespace UIAnimHelper

}  // namespace Ostra
