#include "ui/TouchEvent.h"

#include "app/Input.h"
#include "canvas/EventSystem.h"
#include "core/EventHelper.h"
#include "core/GameConfigManager.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

namespace {

Global<Ref<TouchEvent>> instance;

size_t touchCount() { return service<Input>().touches.size(); }

// In the editor, the scene only listens to TouchEvent::Instance(). So other TouchEvents raise the press and drag events
// of that object instead of their own.
TouchEvent& listened(TouchEvent& own) { return GameConfigManager::IsGameEditor() && *instance ? **instance : own; }

}  // namespace

void TouchEvent::SetInstance(Ref<TouchEvent> touchEvent) { *instance = touchEvent; }
Ref<TouchEvent> TouchEvent::Instance() { return *instance; }

void TouchEvent::OnDrag(const PointerEvent& event) {
  if (gesture_) return EventHelper::Do(onGesture);
  TouchEvent& told = listened(*this);
  if (!isDrag_) {
    isDrag_ = true;
    EventHelper::Do(told.onDragBegin);
  }
  EventHelper::Do(told.onDrag, event.delta);
}

void TouchEvent::OnPointerDown(const PointerEvent& event) {
  isPointDown = true;
  signalHold();
  if (touchCount() > 1) {
    if (gesture_) return;
    gesture_ = true;
    isTap_ = false;
    return EventHelper::Do(onGestureBegin);
  }
  isTap_ = true;
  press(event, true);
}

void TouchEvent::OnPointerUp(const PointerEvent& event) {
  isPointDown = false;
  if (event.isInterrupted) isTap_ = false;
  if (isDrag_) {
    isDrag_ = false;
    EventHelper::Do(listened(*this).onDragEnd);
  }
  // touchCount() still includes the finger that was just lifted.
  if (touchCount() <= 2 && gesture_) {
    gesture_ = false;
    EventHelper::Do(onGestureEnd);
  }
  if (touchCount() <= 1) press(event, false);
}

void TouchEvent::press(const PointerEvent& event, bool isDown) {
  if (!couldClickBuild_) return;
  TouchEvent& told = listened(*this);
  if (event.button == PointerEvent::Button::Right) return EventHelper::Do(told.onPressRight, isDown);
  if (!isDrag_) pressBubble(event, isDown);
  EventHelper::Do(told.onPress, isDown);
  if (!GameConfigManager::IsGameEditor()) EventHelper::Do(onPressEx, isDown, event);
}

void TouchEvent::pressBubble(const PointerEvent& event, bool isDown) const {
  for (const Ref<Graphic>& graphic : service<EventSystem>().under(event.position)) {
    const Object& object = graphic->object();
    const Ref<Object> parent = object.parent();
    if (event.hit == Ref(graphic->object()) || !parent || parent->name.find("PaoPao") == std::string::npos) continue;
    if (const Ref<GameButton> button = object.component<GameButton>())
      return isDown ? button->OnPointerDown(event) : button->OnPointerUp(event);
  }
}

void TouchEvent::signalHold() {
  lastInvokeTime = World::current().clock.exactTime();
  EventHelper::Do([this] { m_OnLongpress(); });
}

void TouchEvent::onFrame() {
  if (touchCount() > 1) isTap_ = false;  // the other finger may touch a button instead of the scene
  if (!isPointDown || World::current().clock.exactTime() - lastInvokeTime <= interval) return;
  signalHold();
  EventHelper::Do(onLongpress);
}

const MemberTable<TouchEvent> kTouchEvent = Members<&TouchEvent::MaxPickDistance, &TouchEvent::interval,
    &TouchEvent::m_OnLongpress, &TouchEvent::onLongpress, &TouchEvent::onDrag, &TouchEvent::onDragBegin,
    &TouchEvent::onDragEnd, &TouchEvent::onPress, &TouchEvent::onPressRight, &TouchEvent::onPressEx,
    &TouchEvent::onGesture, &TouchEvent::onGestureBegin, &TouchEvent::onGestureEnd, &TouchEvent::onScroll,
    &TouchEvent::SetInstance, &TouchEvent::Instance, &TouchEvent::IsTap, &TouchEvent::SetCouldClickBuild>{};

}  // namespace Ostra
