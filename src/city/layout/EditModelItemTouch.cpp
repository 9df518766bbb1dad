#include "layout/EditModelItemTouch.h"

#include "canvas/Canvas.h"
#include "objects/RectTransform.h"

namespace Ostra {

void EditModelItemTouch::OnPointerUp(const PointerEvent& event) {
  curDirection_ = DragDirection::None;
  OnPointUpEvent(event);
}

void EditModelItemTouch::OnDrag(const PointerEvent& event) {
  const vec2 half = RectTransform::of(object()).size() * 0.5f, way = movementOf(event);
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

vec2 EditModelItemTouch::movementOf(const PointerEvent& event) const {
  const RectTransform& item = RectTransform::of(object());
  const Ref<Camera> camera = Canvas::cameraOf(object());
  const auto from = item.localPoint(event.pressPosition, camera.get()),
             to = item.localPoint(event.position, camera.get());
  return from && to ? *to - *from : vec2(0);
}

const MemberTable<EditModelItemTouch> kEditModelItemTouch = {};

}  // namespace Ostra
