#pragma once

#include <vector>

#include "canvas/BoundEvent.h"
#include "canvas/Graphic.h"
#include "canvas/PointerEvent.h"

namespace Ostra {

// The button of all screens. It shrinks while it is pressed, clicks when the finger is lifted from it, and plays a
// sound. A click anywhere keeps all buttons from clicking for a moment.
class GameButton : public Component, public PointerDownHandler, public PointerUpHandler {
public:
  BoundEvent<> onEnableClick;
  BoundEvent<> onUnEnableClick;  // a click while it is disabled

  // Of every press, whether or not it becomes a click.
  Callback<> OnButtonPointerDown;
  Callback<> OnButtonPointerUp;
  Callback<PointerEvent> OnButtonPointerUpWithParam;

  int32_t PlaySoundNameIndex = 1;  // among ClickSoundNames; 0: none
  bool IsButtonEnable = true;
  bool IsCheckCD = true;  // false: it clicks right after others, too
  bool IsPlayAnim = true;
  float DownTo = 0.8f;  // how small it gets

  static constexpr float ClickIntervalTime = 0.3f;  // seconds, also while the game is paused
  static constexpr float UpTo = 1;
  static constexpr const char* NoSoundName = "SOUND_NONE";
  static const std::vector<std::string>& ClickSoundNames();
  static const std::vector<std::string>& NeedLoadSoundNames();  // without the one that stands for none
  static std::shared_ptr<Material> disMaterial();

  GameButton() = default;
  GameButton(const GameButton&) = delete;

  void SetButtonEnable(bool enable);                       // and shows it: its own image turns gray
  void Click() { clickThis(); }                            // as if it had been touched
  void ClickByKey();                                       // unless something lies over it
  void ResetButton();                                      // to its full size
  bool GetButtonIsClick() const { return isBeginClick_; }  // it is being pressed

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

  static Global<float> clickTime;  // when any button clicked last

  std::vector<Ref<Graphic>> targetGraphics_;  // its own and all below: what it is touched by
  std::optional<vec3> cocheScale_;            // its full size, as it is at the first press
  vec3 from_{0}, to_{0};
  float nowRunTime_ = 0;
  bool isPlay_ = false;
  bool isBeginClick_ = false;
};

// Tells again and again that it is held.
class ButtonState : public Component,
                    public PointerDownHandler,
                    public PointerUpHandler,
                    public PointerExitHandler,
                    public PointerClickHandler {
public:
  float interval = 0.1f;  // seconds
  BoundEvent<> m_OnLongpress;

  ButtonState() = default;
  ButtonState(const ButtonState&) = delete;

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent&) override { end("鼠标抬起"); }
  void OnPointerExit(const PointerEvent&) override { end("鼠标退出"); }
  void OnPointerClick(const PointerEvent&) override { end("鼠标点击"); }
  void onFrame() override;
  void onDisabled() override { isPointDown_ = false; }  // it hears of no release

private:
  void tell(const char* what);
  void end(const char* what);

  bool isPointDown_ = false;
  float lastInvokeTime_ = 0;
};

}  // namespace Ostra
