#include "layout/EditModelItemTouch.h"

#include "objects/RectTransform.h"

namespace Ostra {

void EditModelItemTouch::OnPointerUp(const PointerEvent& event) {
  curDirection_ = DragDirection::None;
  OnPointUpEvent(event);
}

void EditModelItemTouch::OnDrag(const PointerEvent& event) {
  const vec2 half = RectTransform::of(object()).size() * 0.5f, way = event.position - event.pressPosition;
  const bool isUp = way.y >= half.y, isSideways = std::abs(way.x) >= half.x;
  // A drag that scrolls the list can still pull an item out. A drag that pulls an item out can't scroll any more.
  if (isUp && (isSideways || curDirection_ == DragDirection::None))
    curDirection_ = DragDirection::Up;
  else if (isSideways && curDirection_ == DragDirection::None && way.y > -half.y)
    curDirection_ = DragDirection::Sideways;

  switch (curDirection_) {
    case DragDirection::Up: return OnDragUpOutItem(event);
    case DragDirection::Sideways: return OnStartDragHorizontal(event);
    case DragDirection::None: return OnDragEvent(event);
  }
}

const MemberTable<EditModelItemTouch> kEditModelItemTouch = {};

}  // namespace Ostra
