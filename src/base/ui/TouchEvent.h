#pragma once

#include "canvas/BoundEvent.h"
#include "canvas/PointerEvent.h"

namespace Ostra {

// The surface behind all screens through which the player touches the scene: presses, drags, two fingers, holding.
// Bubbles over buildings, which it covers, get their presses from it.
class TouchEvent : public Component,
                   public DragHandler,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public ScrollHandler {
public:
  static constexpr float MaxPickDistance = 20000;

  float interval = 0.1f;       // between signals of holding, in seconds
  BoundEvent<> m_OnLongpress;  // at the press, too
  Event<> onLongpress;         // not at the press
  Event<vec2> onDrag;          // pixels since the last time
  Event<> onDragBegin, onDragEnd;
  Event<bool> onPress, onPressRight;                // true: down
  Event<bool, const PointerEvent&> onPressEx;       // the same with all about the pointer
  Event<> onGesture, onGestureBegin, onGestureEnd;  // of two fingers
  Event<float> onScroll;                            // notches of the wheel, above 0 away from the player

  TouchEvent() = default;
  TouchEvent(const TouchEvent&) = delete;

  static void SetInstance(Ref<TouchEvent> touchEvent);
  static Ref<TouchEvent> Instance();
  bool IsTap() const { return !hadGesture_; }  // else a second finger was down since the first came
  void SetCouldClickBuild(bool value) { couldClickBuild_ = value; }  // whether presses are told

  void OnDrag(const PointerEvent& event) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnScroll(const PointerEvent& event) override { onScroll(event.scroll.y); }
  void onFrame() override;

private:
  void press(const PointerEvent& event, bool isDown);
  void passOn(const PointerEvent& event, bool isDown) const;
  void signalHold();

  bool isPointDown = false;
  double lastInvokeTime = 0;
  bool gesture_ = false, hadGesture_ = false;
  bool isDrag_ = false;
  bool couldClickBuild_ = true;
};

}  // namespace Ostra
