#pragma once

#include "canvas/EventTrigger.h"

namespace Ostra {

// Callbacks for the pointer events of an object. Functions that a template binds to the same events are called after
// these callbacks.
class EventTriggerListener : public EventTrigger {
public:
  using VoidDelegate = Callback<Ref<Object>>;
  using BoolDelegate = Callback<Ref<Object>, bool>;
  using Vec2Delegate = Callback<Ref<Object>, vec2>;

  BoolDelegate onPress;  // true: pressed; false: released
  VoidDelegate onClick, onEnter, onExit, onDragBegin, onDragEnd;
  Vec2Delegate onDrag;  // movement since the last frame, in pixels
  Vec2Delegate onScroll;
  PointerEvent lastEvent;  // has the details of the press, release or drag that onPress or onDragEnd reports

  EventTriggerListener() = default;
  EventTriggerListener(const EventTriggerListener&) = delete;

  static Ref<EventTriggerListener> Get(Ref<Object> go);  // adds the component if there is none

  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnScroll(const PointerEvent& event) override;
};

}  // namespace Ostra
