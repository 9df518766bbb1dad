#pragma once

#include "canvas/BoundEvent.h"
#include "canvas/PointerEvent.h"

namespace Ostra {

class Button : public Component, public PointerDownHandler, public PointerClickHandler {
public:
  BoundEvent<> onClick;

  void OnPointerDown(const PointerEvent&) override {}  // the press is its own, not that of something behind
  void OnPointerClick(const PointerEvent& event) override {
    if (event.button == PointerEvent::Button::Left) onClick();
  }
};

}  // namespace Ostra
