#pragma once

#include <vector>

#include "canvas/Graphic.h"
#include "canvas/PointerEvent.h"
#include "values/Callback.h"

namespace Ostra {

struct Input;

// Converts input of fingers and mouse to events for the objects under the pointer, at the start of each frame.
class EventSystem : public CallbackReceiver {
public:
  EventSystem();

  static constexpr float kDragThreshold = 10;  // in pixels; after a shorter movement, a press still counts as a click

  void update();

  // Returns the graphics at this pixel, front to back. Leaves out graphics that are clipped or inactive, or that let
  // touches pass through. The object of the first graphic, or an ancestor, receives the event. Returns nothing outside
  // the screen, where new windows wait until they are ready.
  std::vector<Ref<Graphic>> under(vec2 pixel) const;

  // Fingers and buttons that are held down now won't click when they are released: they count as drags.
  void cancelClicks();
  // The press that this event belongs to won't click, but it can still become a drag.
  void preventClick(const PointerEvent& event) { pointer(event.finger, event.button).event.canClick = false; }

  Ref<Object> selected() const { return selected_; }
  void select(Ref<Object> object);

private:
  // A finger, or a button of the mouse.
  struct Pointer {
    PointerEvent event;
    bool held = false;                // the finger is on the screen, or the button is down
    Ref<Object> clickable;            // receives the click if the pointer is released over it without a drag
    std::vector<Ref<Object>> inside;  // objects that the pointer has entered: the hit one and its ancestors
  };

  Pointer& pointer(int finger, PointerEvent::Button button);
  void updateMouse(const Input& input);
  void endLostTouches(const Input& input);
  void endLostMousePresses(const Input& input);
  void updateTouches(const Input& input);
  void move(Pointer& pointer, vec2 position);
  void press(Pointer& pointer);
  void drag(Pointer& pointer);
  void release(Pointer& pointer);
  void interrupt(Pointer& pointer);
  void enter(Pointer& pointer, Ref<Object> object);

  std::vector<std::unique_ptr<Pointer>> pointers_;
  bool mouseSeen_ = false;
  Ref<Object> selected_;
};

}  // namespace Ostra
