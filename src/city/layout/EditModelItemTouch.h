#pragma once

#include "canvas/PointerEvent.h"
#include "objects/Component.h"
#include "world/Event.h"

namespace Ostra {

// Decides whether a drag pulls an item out of a list or scrolls the list. The decision is made when the finger has
// moved up or sideways by half the size of the item.
class EditModelItemTouch : public Component, public PointerDownHandler, public PointerUpHandler, public DragHandler {
public:
  enum class DragDirection : int32_t { None, Up, Sideways };

  Event<const PointerEvent&> OnPointDownEvent, OnPointUpEvent;
  // Each movement of the finger raises one of these events. OnDragUpOutItem: the item is being pulled out.
  // OnStartDragHorizontal: the list is being scrolled. OnDragEvent: the decision hasn't been made yet.
  Event<const PointerEvent&> OnDragUpOutItem, OnStartDragHorizontal, OnDragEvent;

  void OnPointerDown(const PointerEvent& event) override { OnPointDownEvent(event); }
  void OnPointerUp(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;

  // Returns the movement of the finger since it touched the item, in units of the canvas.
  vec2 movementOf(const PointerEvent& event) const;

private:
  DragDirection curDirection_ = DragDirection::None;  // None: not decided yet
};

}  // namespace Ostra
