#pragma once

#include <vector>

#include "canvas/Graphic.h"
#include "canvas/PointerEvent.h"
#include "values/Callback.h"

namespace Ostra {

struct Input;

// Turns what fingers and mouse do into events for the objects under them, at the beginning of each frame.
class EventSystem : public Bindable {
public:
  EventSystem();

  static constexpr float kDragThreshold = 10;  // pixels: a shorter way is the trembling of a finger

  void update();

  // What a finger on this pixel would meet, front to back, as it is at this moment: not what is clipped, switched off
  // or no raycastTarget. The event goes to the first.
  std::vector<Ref<Graphic>> under(vec2 pixel) const;

  Ref<Object> selected() const { return selected_; }
  void select(Ref<Object> object);

private:
  // One finger, or one button of the mouse.
  struct Pointer {
    PointerEvent event;
    bool held = false;
    Ref<Object> clickable;            // who gets the click, when the finger is lifted from it
    std::vector<Ref<Object>> inside;  // the objects that were entered, from the hit one up
  };

  Pointer& pointer(int finger, PointerEvent::Button button);
  void updateMouse(const Input& input);
  void endLostTouches(const Input& input);
  void updateTouches(const Input& input);
  void move(Pointer& pointer, vec2 position);
  void press(Pointer& pointer);
  void drag(Pointer& pointer);
  void release(Pointer& pointer);
  void enter(Pointer& pointer, Ref<Object> object);

  std::vector<std::unique_ptr<Pointer>> pointers_;
  bool mouseSeen_ = false;
  Ref<Object> selected_;
};

}  // namespace Ostra
