#pragma once

#include "canvas/PointerEvent.h"
#include "canvas/TemplateBoundEvent.h"

namespace Ostra {

class Button : public Component, public PointerDownHandler, public PointerClickHandler {
public:
  TemplateBoundEvent<> onClick;

  void OnPointerDown(const PointerEvent&) override {}  // takes the press, so that no ancestor receives it
  void OnPointerClick(const PointerEvent& event) override {
    if (event.button == PointerEvent::Button::Left) onClick();
  }
};

}  // namespace Ostra
