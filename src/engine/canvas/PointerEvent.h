#pragma once

#include "objects/Object.h"

namespace Ostra {

enum class PointerEventKind { Enter, Exit, Down, Up, Click, BeginDrag, Drag, EndDrag, Scroll, BeforeDrag };

// What a finger or the mouse does, as handlers hear it. Positions are in pixels of the screen.
struct PointerEvent {
  enum class Button { Left, Right, Middle };
  static constexpr int kMouse = -1;

  int finger = kMouse;
  Button button = Button::Left;  // of the mouse
  vec2 position{0};
  vec2 pressPosition{0};
  vec2 delta{0};  // since the last event
  vec2 scroll{0};
  bool dragging = false;  // the press has become a drag, which someone handles
  Ref<Object> hit;        // the foremost one at this position
  Ref<Object> pressed;    // who took the press
  Ref<Object> dragged;    // who takes the drag
};

// Beside Component: an event goes to all handlers of its kind on the object that was hit, else on the nearest one above
// that has any. Switched-off components hear nothing. What a handler throws is logged, and the others go on.
struct PointerEnterHandler {
  virtual ~PointerEnterHandler() = default;
  virtual void OnPointerEnter(const PointerEvent& event) = 0;  // this object or one below it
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
  virtual void OnPointerUp(const PointerEvent& event) = 0;  // goes to who took the press, wherever the finger is
};
struct PointerClickHandler {
  virtual ~PointerClickHandler() = default;
  virtual void OnPointerClick(const PointerEvent& event) = 0;  // after the up; not when it became a drag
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
  virtual void OnEndDrag(const PointerEvent& event) = 0;  // after the up
};
struct ScrollHandler {
  virtual ~ScrollHandler() = default;
  virtual void OnScroll(const PointerEvent& event) = 0;
};
// The selected object is the one that keys go to. It stays so until a press elsewhere, or until another is.
struct DeselectHandler {
  virtual ~DeselectHandler() = default;
  virtual void OnDeselect() = 0;
};

// Sends an event to the handlers on one object only. False when it has none that listens.
bool send(const Object& object, PointerEventKind kind, const PointerEvent& event);
bool handles(const Object& object, PointerEventKind kind);
// The object itself or the nearest one above that handles events of this kind.
Ref<Object> handlerOf(Ref<Object> object, PointerEventKind kind);

}  // namespace Ostra
