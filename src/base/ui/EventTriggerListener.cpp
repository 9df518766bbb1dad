#include "ui/EventTriggerListener.h"

namespace Ostra {

Ref<EventTriggerListener> EventTriggerListener::Get(Ref<Object> go) {
  const Ref<EventTriggerListener> own = go->component<EventTriggerListener>();
  return own ? own : go->add<EventTriggerListener>();
}

void EventTriggerListener::OnPointerEnter(const PointerEvent& event) {
  onEnter(object());
  EventTrigger::OnPointerEnter(event);
}

void EventTriggerListener::OnPointerExit(const PointerEvent& event) {
  onExit(object());
  EventTrigger::OnPointerExit(event);
}

void EventTriggerListener::OnPointerDown(const PointerEvent& event) {
  lastEvent = event;
  onPress(object(), true);
  EventTrigger::OnPointerDown(event);
}

void EventTriggerListener::OnPointerUp(const PointerEvent& event) {
  lastEvent = event;
  onPress(object(), false);
  EventTrigger::OnPointerUp(event);
}

void EventTriggerListener::OnPointerClick(const PointerEvent& event) {
  onClick(object());
  EventTrigger::OnPointerClick(event);
}

void EventTriggerListener::OnBeginDrag(const PointerEvent& event) {
  onDragBegin(object());
  EventTrigger::OnBeginDrag(event);
}

void EventTriggerListener::OnDrag(const PointerEvent& event) {
  onDrag(object(), event.delta);
  EventTrigger::OnDrag(event);
}

void EventTriggerListener::OnEndDrag(const PointerEvent& event) {
  lastEvent = event;
  onDragEnd(object());
  EventTrigger::OnEndDrag(event);
}

void EventTriggerListener::OnScroll(const PointerEvent& event) {
  onScroll(object(), event.scroll);
  EventTrigger::OnScroll(event);
}

const MemberTable<EventTriggerListener, EventTrigger> kEventTriggerListener = Members<&EventTriggerListener::Get,
    &EventTriggerListener::onPress, &EventTriggerListener::onClick, &EventTriggerListener::onEnter,
    &EventTriggerListener::onExit, &EventTriggerListener::onDragBegin, &EventTriggerListener::onDragEnd,
    &EventTriggerListener::onDrag, &EventTriggerListener::onScroll, &EventTriggerListener::lastEvent>{};

}  // namespace Ostra
