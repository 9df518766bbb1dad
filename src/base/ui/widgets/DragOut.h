#pragma once

#include "canvas/PointerEvent.h"
#include "canvas/ScrollView.h"

namespace Ostra {

// Lets the player drag an item out of a scroll view, across the scroll direction. While the pointer is still inside the
// view, the drag scrolls it.
class DragOut : public Component,
                public BeforeDragHandler,
                public BeginDragHandler,
                public DragHandler,
                public EndDragHandler {
public:
  Event<> OnOut;  // raised when a drag leaves the scroll view across the scroll direction

  void OnBeforeDrag(const PointerEvent& event) override { tellList(&ScrollView::OnBeforeDrag, event); }
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override { tellList(&ScrollView::OnEndDrag, event); }

private:
  void tellList(void (ScrollView::*what)(const PointerEvent&), const PointerEvent& event) const;

  bool isOut_ = false;
};

}  // namespace Ostra
