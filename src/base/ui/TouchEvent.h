#pragma once

#include "canvas/PointerEvent.h"
#include "canvas/TemplateBoundEvent.h"

namespace Ostra {

// Receives touches for the scene, such as presses, drags, gestures with two fingers and long presses. It lies behind
// all screens. It also passes presses on to the bubbles above buildings, because it covers them.
class TouchEvent : public Component,
                   public DragHandler,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public ScrollHandler {
public:
  static constexpr float MaxPickDistance = 20000;

  float interval = 0.1f;               // seconds between onLongpress events
  TemplateBoundEvent<> m_OnLongpress;  // raised at the press, then every `interval` seconds
  Event<> onLongpress;                 // raised every `interval` seconds, but not at the press
  Event<vec2> onDrag;                  // movement in pixels since the last frame
  Event<> onDragBegin, onDragEnd;
  Event<bool> onPress, onPressRight;  // true: pressed
  // Like onPress, but with the details of the pointer. Not raised in the editor.
  Event<bool, const PointerEvent&> onPressEx;
  Event<> onGesture, onGestureBegin, onGestureEnd;  // gestures with two fingers
  Event<float> onScroll;                            // notches of the mouse wheel; positive: away from the player

  TouchEvent() = default;
  TouchEvent(const TouchEvent&) = delete;

  static void SetInstance(Ref<TouchEvent> touchEvent);
  static Ref<TouchEvent> Instance();
  // False: another finger touched the screen during this press, or the press was interrupted. Then its release neither
  // selects nor deploys anything, and doesn't cast a skill.
  bool IsTap() const { return isTap_; }
  void SetCouldClickBuild(bool value) { couldClickBuild_ = value; }  // false: presses are ignored

  void OnDrag(const PointerEvent& event) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnScroll(const PointerEvent& event) override { onScroll(event.scroll.y); }
  void onFrame() override;

private:
  void press(const PointerEvent& event, bool isDown);
  void pressBubble(const PointerEvent& event, bool isDown) const;
  void signalHold();

  bool isPointDown = false;
  double lastInvokeTime = 0;
  bool gesture_ = false, isTap_ = true;
  bool isDrag_ = false;
  bool couldClickBuild_ = true;
};

}  // namespace Ostra
