#pragma once

#include "canvas/Button.h"
#include "ui/UTweener.h"

namespace Ostra {

// The canvas of a single screen, with the black mask behind the screen.
class UICanvasScript : public Component {
public:
  Ref<Ostra::Canvas> Canvas;
  Ref<Object> BlackMask;
  Ref<Ostra::UTweenAlpha> UTweenAlpha;  // fades the black mask in and out
  Ref<Ostra::CanvasScaler> CanvasScaler;
  Ref<Button> Button_BlackMask;

  void SetBlackMask(bool value) { BlackMask->setActive(value); }
  void PlayShowBlackMaskAnim(float playTime) { playMask(0, kMaskAlpha, playTime); }
  void PlayHideBlackMaskAnim(float playTime) { playMask(kMaskAlpha, 0, playTime); }
  void SetMaskShow() { setMask(kMaskAlpha); }
  void SetMaskHide() { setMask(0); }
  void SetButtonAction(Callback<> action);  // sets the callback for taps on the mask; can't be changed later

private:
  static constexpr float kMaskAlpha = 0.7f;
  void playMask(float from, float to, float playTime);
  void setMask(float alpha);

  Callback<> ua_;
};

}  // namespace Ostra
