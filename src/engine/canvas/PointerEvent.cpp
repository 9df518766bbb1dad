#include "canvas/PointerEvent.h"

#include "objects/Component.h"
#include "world/Log.h"

namespace Ostra {

namespace {

// Returns whether the component handles a kind of event. If `event` is set, also calls the handler.
using Deliver = bool (*)(Component& component, const PointerEvent* event);

template <class Handler, void (Handler::*method)(const PointerEvent&)>
bool deliver(Component& component, const PointerEvent* event) {
  auto* handler = dynamic_cast<Handler*>(&component);
  if (handler && event) (handler->*method)(*event);
  return handler != nullptr;
}

struct {
  const char* name;
  Deliver deliver;
} const kKinds[] = {
    {"OnPointerEnter", &deliver<PointerEnterHandler, &PointerEnterHandler::OnPointerEnter>},
    {"OnPointerExit", &deliver<PointerExitHandler, &PointerExitHandler::OnPointerExit>},
    {"OnPointerDown", &deliver<PointerDownHandler, &PointerDownHandler::OnPointerDown>},
    {"OnPointerUp", &deliver<PointerUpHandler, &PointerUpHandler::OnPointerUp>},
    {"OnPointerClick", &deliver<PointerClickHandler, &PointerClickHandler::OnPointerClick>},
    {"OnBeginDrag", &deliver<BeginDragHandler, &BeginDragHandler::OnBeginDrag>},
    {"OnDrag", &deliver<DragHandler, &DragHandler::OnDrag>},
    {"OnEndDrag", &deliver<EndDragHandler, &EndDragHandler::OnEndDrag>},
    {"OnScroll", &deliver<ScrollHandler, &ScrollHandler::OnScroll>},
    {"OnBeforeDrag", &deliver<BeforeDragHandler, &BeforeDragHandler::OnBeforeDrag>},
};

}  // namespace

bool send(const Object& object, PointerEventKind kind, const PointerEvent& event) {
  const auto& [name, deliver] = kKinds[static_cast<size_t>(kind)];
  bool heard = false;
  for (const Ref<Component>& component : object.components<Component>()) {
    if (!component || !component->running()) continue;  // an earlier handler may have destroyed it
    try {
      heard |= deliver(*component, &event);
    } catch (...) {
      heard = true;
      Log::currentException(fmt::format("{} of {}", name, component ? component->path() : object.path()));
    }
  }
  return heard;
}

bool handles(const Object& object, PointerEventKind kind) {
  for (const Ref<Component>& component : object.components<Component>())
    if (component->running() && kKinds[static_cast<size_t>(kind)].deliver(*component, nullptr)) return true;
  return false;
}

Ref<Object> handlerOf(Ref<Object> object, PointerEventKind kind) {
  for (; object; object = object->parent())
    if (handles(*object, kind)) return object;
  return {};
}

const EnumTable<PointerEventKind> kPointerEventKinds = Members<PointerEventKind::Enter, PointerEventKind::Exit,
    PointerEventKind::Down, PointerEventKind::Up, PointerEventKind::Click, PointerEventKind::BeginDrag,
    PointerEventKind::Drag, PointerEventKind::EndDrag, PointerEventKind::Scroll>{};

const MemberTable<PointerEvent> kPointerEvent =
    Members<&PointerEvent::finger, &PointerEvent::position, &PointerEvent::pressPosition, &PointerEvent::delta,
        &PointerEvent::scroll, &PointerEvent::dragging, &PointerEvent::canClick, &PointerEvent::isInterrupted,
        &PointerEvent::hit, &PointerEvent::pressed, &PointerEvent::dragged>{};

}  // namespace Ostra
