#pragma once

#include <vector>

#include "canvas/Graphic.h"
#include "canvas/PointerEvent.h"
#include "canvas/TemplateBoundEvent.h"

namespace Ostra {

// The standard button. It shrinks while it is pressed. A click plays a sound and raises onEnableClick. For a moment
// after each click, all buttons with IsCheckCD ignore clicks.
class GameButton : public Component, public PointerDownHandler, public PointerUpHandler {
public:
  TemplateBoundEvent<> onEnableClick;
  TemplateBoundEvent<> onUnEnableClick;  // raised by a click while the button is disabled

  // Called for each press, even if it doesn't become a click.
  Callback<> OnButtonPointerDown;
  Callback<> OnButtonPointerUp;
  Callback<PointerEvent> OnButtonPointerUpWithParam;

  int32_t PlaySoundNameIndex = 1;  // index in ClickSoundNames; 0: none
  bool IsButtonEnable = true;
  bool IsCheckCD = true;  // false: this button ignores ClickIntervalTime
  bool IsPlayAnim = true;
  float DownTo = 0.8f;  // size of the button while it is pressed, as a fraction of its full size

  // Seconds of unscaled time for which a click blocks all buttons with IsCheckCD.
  static constexpr float ClickIntervalTime = 0.3f;
  static constexpr float UpTo = 1;
  static constexpr const char* NoSoundName = "SOUND_NONE";
  static const std::vector<std::string>& ClickSoundNames();
  static const std::vector<std::string>& NeedLoadSoundNames();  // the sounds that must be loaded: all but NoSoundName
  static std::shared_ptr<Material> disMaterial();

  GameButton() = default;
  GameButton(const GameButton&) = delete;

  void SetButtonEnable(bool enable);                       // false: also greys out the button's own image
  void Click() { clickThis(); }                            // clicks the button, even if another screen covers it
  void ClickByKey();                                       // clicks the button, unless another object covers it
  void ResetButton();                                      // restores the full size of the button
  bool GetButtonIsClick() const { return isBeginClick_; }  // true while the button is pressed

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void onCreated() override;
  void onStart() override { SetButtonEnable(IsButtonEnable); }
  void onFrame() override;

private:
  const vec3& restScale();
  void playTween(float part);
  bool isHit(vec2 pixel);
  void clickThis();

  static Global<float> clickTime;  // time of the last click of any button

  std::vector<Ref<Graphic>> targetGraphics_;  // graphics of the button and below it, when it was created
  std::optional<vec3> cocheScale_;            // full scale of the button, stored at the first press
  vec3 from_{0}, to_{0};
  float nowRunTime_ = 0;
  bool isPlay_ = false;
  bool isBeginClick_ = false;
};

// Raises an event when it is pressed, and again and again until the pointer is released or leaves it.
class ButtonState : public Component,
                    public PointerDownHandler,
                    public PointerUpHandler,
                    public PointerExitHandler,
                    public PointerClickHandler {
public:
  float interval = 0.1f;  // seconds between two m_OnLongpress events while the button is held
  TemplateBoundEvent<> m_OnLongpress;

  ButtonState() = default;
  ButtonState(const ButtonState&) = delete;

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent&) override { end("鼠标抬起"); }
  void OnPointerExit(const PointerEvent&) override { end("鼠标退出"); }
  void OnPointerClick(const PointerEvent&) override { end("鼠标点击"); }
  void onFrame() override;
  void onDisabled() override { isPointDown_ = false; }  // a disabled component doesn't receive the release

private:
  void raiseAndLog(const char* what);
  void end(const char* what);

  bool isPointDown_ = false;
  float lastInvokeTime_ = 0;
};

}  // namespace Ostra
