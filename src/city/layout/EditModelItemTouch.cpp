#include "layout/EditModelItemTouch.h"

#include "canvas/Canvas.h"
#include "objects/RectTransform.h"

namespace Ostra {

void EditModelItemTouch::OnPointerUp(const PointerEvent& event) {
  curDirection_ = DragDirection::None;
  OnPointUpEvent(event);
}

EditModelItemTouch::DragDirection EditModelItemTouch::checkTouchDirection(const PointerEvent& event, vec2 size) const {
  using enum DragDirection;
  const vec2 way = movementOf(event);
  const bool isSideways = std::abs(way.x) >= size.x * 0.5f, isVertical = std::abs(way.y) >= size.y * 0.5f;
  if (isSideways && isVertical) return way.x > 0 ? way.y > 0 ? UpLeft : LeftDown : way.y > 0 ? RightUp : DownRight;
  if (isSideways) return way.x > 0 ? Left : Right;
  return !isVertical ? None : way.y > 0 ? Up : Down;
}

void EditModelItemTouch::OnDrag(const PointerEvent& event) {
  using enum DragDirection;
  const DragDirection now = checkTouchDirection(event, RectTransform::of(object()).size());
  const bool isDiagonal = now == UpLeft || now == RightUp;
  if (curDirection_ == None && (now == Up || isDiagonal)) {
    curDirection_ = now;
    OnStartDragUpOutItem(event);
  } else if (curDirection_ == None && (now == Left || now == Right)) {
    curDirection_ = now;
  }
  if (curDirection_ == Up || isDiagonal) return OnDragUpOutItem(event);
  if (curDirection_ == Left || curDirection_ == Right) return OnStartDragHorizontal(event);
  OnDragEvent(event);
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
