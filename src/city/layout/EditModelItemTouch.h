#pragma once

#include "canvas/PointerEvent.h"
#include "objects/Component.h"
#include "world/Event.h"

namespace Ostra {

// Decides whether a drag pulls an item out of a list or scrolls the list. The first decision is made when the finger
// has moved up or sideways by half the size of the item.
class EditModelItemTouch : public Component, public PointerDownHandler, public PointerUpHandler, public DragHandler {
public:
  // The names for the sides are mirrored: Left means that the finger is to the right of where it touched the item.
  enum class DragDirection : int32_t { None, Up, UpLeft, Left, LeftDown, Down, DownRight, Right, RightUp };

  Event<const PointerEvent&> OnPointDownEvent, OnPointUpEvent;
  // Each movement of the finger raises one of these events. OnDragUpOutItem: the item is being pulled out.
  // OnStartDragHorizontal: the list is being scrolled. OnDragEvent: all other movements.
  Event<const PointerEvent&> OnDragUpOutItem, OnStartDragHorizontal, OnDragEvent;
  Event<const PointerEvent&> OnStartDragUpOutItem;  // raised once, when the finger has moved up far enough

  void OnPointerDown(const PointerEvent& event) override { OnPointDownEvent(event); }
  void OnPointerUp(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;

  DragDirection checkTouchDirection(const PointerEvent& event, vec2 size) const;
  // Returns the movement of the finger since it touched the item, in units of the canvas.
  vec2 movementOf(const PointerEvent& event) const;

private:
  DragDirection curDirection_ = DragDirection::None;  // direction of the first decision; None: not decided yet
};

}  // namespace Ostra
