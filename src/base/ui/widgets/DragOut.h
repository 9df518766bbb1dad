#pragma once

#include "canvas/PointerEvent.h"
#include "canvas/ScrollView.h"

namespace Ostra {

// Makes an item of a list draggable. The item is taken out when the pointer leaves the list sideways. Until then the
// drag scrolls the list, as it does beside the item.
class DragOut : public Component,
                public BeforeDragHandler,
                public BeginDragHandler,
                public DragHandler,
                public EndDragHandler {
public:
  Event<> OnOut;  // the pointer still holds the item

  void OnBeforeDrag(const PointerEvent& event) override { tellList(&ScrollView::OnBeforeDrag, event); }
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override { tellList(&ScrollView::OnEndDrag, event); }

private:
  void tellList(void (ScrollView::*what)(const PointerEvent&), const PointerEvent& event) const;

  bool isOut_ = false;
};

}  // namespace Ostra
