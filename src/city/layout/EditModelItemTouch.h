#pragma once

#include "canvas/PointerEvent.h"
#include "objects/Component.h"
#include "values/Event.h"

namespace Ostra {

// What a finger on an item of the tray wants: to pull it up and out, or to scroll the tray. Until it has moved half the
// item's size, it may be either.
class EditModelItemTouch : public Component, public PointerDownHandler, public PointerUpHandler, public DragHandler {
public:
  enum class DragDirection : int32_t { None, Up, Sideways };

  Event<const PointerEvent&> OnPointDownEvent, OnPointUpEvent;
  Event<const PointerEvent&> OnDragUpOutItem, OnStartDragHorizontal, OnDragEvent;  // each movement is one of these

  void OnPointerDown(const PointerEvent& event) override { OnPointDownEvent(event); }
  void OnPointerUp(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;

private:
  DragDirection curDirection_ = DragDirection::None;  // of this touch, as soon as it has one
};

}  // namespace Ostra
