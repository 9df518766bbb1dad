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
  // Makes CheckShow() return false until the panel has arrived at its visible position.
  void SetFadeFunc();
  void SetFadeTime(float fadeInTime, float fadeOutTime);
  void SetFadeInTime(float time) { TimeFadeIn = time; }
  void SetFadeOutTime(float time) { TimeFadeOut = time; }

  void FadeIn() { fade(FadeInTarget, TimeFadeIn, OnFadeInOver, true); }
  void FadeIn(float fadeInTime);
  void FadeOut() { fade(FadeOutTarget, TimeFadeOut, OnFadeOutOver, false); }
  void FadeOut(float fadeOutTime);
  void ResetOut();  // hides the panel without an animation
  void SetFadeInInitTranform() { transform().setPosition(FadeOutTarget->transform.position()); }
  void SettFadeOutInitTranform() { transform().setPosition(FadeInTarget->transform.position()); }
  void OnDefaultFadeInOver() { isShowFormation_ = true; }
  void OnDefaultFadeOutOver() { isShowFormation_ = false; }

  // False until the first FadeIn() or FadeOut() with a callback, then always true.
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
  void SetDisable(bool is_disable);  // darkens the icon and the images beside it, or restores their colours

  void onStart() override { sprite_ = component<Image>(); }
  void onFrame() override;

private:
  Ref<Image> sprite_;
  float nowTime_ = 0;
  bool isFlag_ = false;  // true: the opacity decreases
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
