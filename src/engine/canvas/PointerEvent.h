#pragma once

#include "objects/Object.h"

namespace Ostra {

enum class PointerEventKind { Enter, Exit, Down, Up, Click, BeginDrag, Drag, EndDrag, Scroll, BeforeDrag };

// An event of a finger or the mouse, as handlers receive it. Positions are in screen pixels.
struct PointerEvent {
  enum class Button { Left, Right, Middle };
  static constexpr int kMouse = -1;

  int finger = kMouse;
  Button button = Button::Left;  // mouse only
  vec2 position{0};
  vec2 pressPosition{0};
  vec2 delta{0};  // movement of the pointer since the last frame
  vec2 scroll{0};
  bool dragging = false;  // the press has become a drag, and a handler receives it
  // False: the release isn't a click, because the press has stopped a moving list or was interrupted.
  bool canClick = true;
  // The press ends without a release, for example because the window has lost the focus. Handlers get the usual events
  // for the end of a press, but must not treat them as the player's decision.
  bool isInterrupted = false;
  Ref<Object> hit;      // the foremost object at this position
  Ref<Object> pressed;  // the object that received the press; if none handles it, the one that would be clicked
  Ref<Object> dragged;  // the object that receives the drag if the press becomes one
};

// Interfaces for components. An event goes to all handlers of its kind on the object that was hit. If this object has
// no such handler, the event goes to the nearest ancestor with handlers. The press determines which objects receive the
// drag and the release, wherever the pointer is then. Enter and exit events go to each object that the pointer enters
// or leaves, including ancestors. Disabled components receive nothing. An exception in a handler is logged and doesn't
// stop the other handlers.
struct PointerEnterHandler {
  virtual ~PointerEnterHandler() = default;
  virtual void OnPointerEnter(const PointerEvent& event) = 0;  // the pointer entered this object or a descendant
};
struct PointerExitHandler {
  virtual ~PointerExitHandler() = default;
  virtual void OnPointerExit(const PointerEvent& event) = 0;
};
struct PointerDownHandler {
  virtual ~PointerDownHandler() = default;
  virtual void OnPointerDown(const PointerEvent& event) = 0;
};
struct PointerUpHandler {
  virtual ~PointerUpHandler() = default;
  // Called on the object PointerEvent::pressed, wherever the pointer is.
  virtual void OnPointerUp(const PointerEvent& event) = 0;
};
struct PointerClickHandler {
  virtual ~PointerClickHandler() = default;
  virtual void OnPointerClick(const PointerEvent& event) = 0;  // called after OnPointerUp, but not after a drag
};
struct BeforeDragHandler {
  virtual ~BeforeDragHandler() = default;
  virtual void OnBeforeDrag(const PointerEvent& event) = 0;  // a press that may become a drag of this object
};
struct BeginDragHandler {
  virtual ~BeginDragHandler() = default;
  virtual void OnBeginDrag(const PointerEvent& event) = 0;
};
struct DragHandler {
  virtual ~DragHandler() = default;
  virtual void OnDrag(const PointerEvent& event) = 0;
};
struct EndDragHandler {
  virtual ~EndDragHandler() = default;
  virtual void OnEndDrag(const PointerEvent& event) = 0;  // after OnPointerUp
};
struct ScrollHandler {
  virtual ~ScrollHandler() = default;
  virtual void OnScroll(const PointerEvent& event) = 0;
};
// Tells a component that its object is no longer selected. The selected object receives the keys. A press elsewhere
// ends the selection.
struct DeselectHandler {
  virtual ~DeselectHandler() = default;
  virtual void OnDeselect() = 0;
};

// Sends an event to the handlers of this object only. Returns false if no handler received it.
bool send(const Object& object, PointerEventKind kind, const PointerEvent& event);
bool handles(const Object& object, PointerEventKind kind);
// Returns the object or its nearest ancestor that handles events of this kind.
Ref<Object> handlerOf(Ref<Object> object, PointerEventKind kind);

}  // namespace Ostra
