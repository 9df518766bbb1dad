#pragma once

#include "canvas/BoundEvent.h"
#include "canvas/PointerEvent.h"

namespace Ostra {

class Button : public Component, public PointerDownHandler, public PointerClickHandler {
public:
  BoundEvent<> onClick;

  void OnPointerDown(const PointerEvent&) override {}  // takes the press, so that no ancestor receives it
  void OnPointerClick(const PointerEvent& event) override {
    if (event.button == PointerEvent::Button::Left) onClick();
  }
};

}  // namespace Ostra
