#pragma once

#include "canvas/PointerEvent.h"
#include "canvas/ScrollView.h"

namespace Ostra {

// On something in a list that can be taken out of it: a finger that leaves the list sideways has taken it. Until then
// it scrolls the list, as it does beside this.
class DragOut : public Component,
                public BeforeDragHandler,
                public BeginDragHandler,
                public DragHandler,
                public EndDragHandler {
public:
  Event<> OnOut;  // the finger still holds it

  void OnBeforeDrag(const PointerEvent& event) override { tellList(&ScrollView::OnBeforeDrag, event); }
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override { tellList(&ScrollView::OnEndDrag, event); }

private:
  void tellList(void (ScrollView::*what)(const PointerEvent&), const PointerEvent& event) const;

  bool isOut_ = false;
};

}  // namespace Ostra
