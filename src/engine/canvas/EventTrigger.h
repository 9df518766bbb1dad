#pragma once

#include "canvas/PointerEvent.h"
#include "canvas/TemplateBoundEvent.h"

namespace Ostra {

// Receives the pointer events of its object and makes the calls that its template binds to them.
class EventTrigger : public Component,
                     public PointerEnterHandler,
                     public PointerExitHandler,
                     public PointerDownHandler,
                     public PointerUpHandler,
                     public PointerClickHandler,
                     public BeginDragHandler,
                     public DragHandler,
                     public EndDragHandler,
                     public ScrollHandler {
public:
  struct Entry {
    PointerEventKind event = PointerEventKind::Click;
    TemplateBoundEvent<PointerEvent> callback;
  };
  std::vector<Entry> entries;

  void OnPointerEnter(const PointerEvent& event) override { run(PointerEventKind::Enter, event); }
  void OnPointerExit(const PointerEvent& event) override { run(PointerEventKind::Exit, event); }
  void OnPointerDown(const PointerEvent& event) override { run(PointerEventKind::Down, event); }
  void OnPointerUp(const PointerEvent& event) override { run(PointerEventKind::Up, event); }
  void OnPointerClick(const PointerEvent& event) override { run(PointerEventKind::Click, event); }
  void OnBeginDrag(const PointerEvent& event) override { run(PointerEventKind::BeginDrag, event); }
  void OnDrag(const PointerEvent& event) override { run(PointerEventKind::Drag, event); }
  void OnEndDrag(const PointerEvent& event) override { run(PointerEventKind::EndDrag, event); }
  void OnScroll(const PointerEvent& event) override { run(PointerEventKind::Scroll, event); }

private:
  void run(PointerEventKind kind, const PointerEvent& event);
};

}  // namespace Ostra
