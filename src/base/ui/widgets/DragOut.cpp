#include "ui/widgets/DragOut.h"

#include "canvas/Canvas.h"
#include "core/EventHelper.h"

namespace Ostra {

namespace {

bool isBeside(const ScrollView& list, vec2 pixel) {
  const std::optional<vec2> point = list.view().localPoint(pixel, Canvas::cameraOf(list.object()).get());
  const Rect frame = list.view().rect();
  if (!point) return false;
  return list.horizontal ? point->y < frame.y || point->y > frame.y + frame.height
                         : point->x < frame.x || point->x > frame.x + frame.width;
}

}  // namespace

void DragOut::tellList(void (ScrollView::*what)(const PointerEvent&), const PointerEvent& event) const {
  if (const Ref<ScrollView> list = object().componentAbove<ScrollView>(Search::Active)) (list.get()->*what)(event);
}

void DragOut::OnBeginDrag(const PointerEvent& event) {
  isOut_ = false;
  tellList(&ScrollView::OnBeginDrag, event);
}

void DragOut::OnDrag(const PointerEvent& event) {
  if (isOut_) return;
  const Ref<ScrollView> list = object().componentAbove<ScrollView>(Search::Active);
  if (list && !isBeside(*list, event.position)) return list->OnDrag(event);
  isOut_ = true;
  if (list) list->OnEndDrag(event);
  EventHelper::Do(OnOut);
}

const MemberTable<DragOut> kDragOut = Members<&DragOut::OnOut>{};

}  // namespace Ostra
