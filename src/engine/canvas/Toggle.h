#pragma once

#include "canvas/BoundEvent.h"
#include "canvas/Graphic.h"
#include "canvas/PointerEvent.h"

namespace Ostra {

class ToggleGroup;

// On or off, changed by a click.
class Toggle : public Component, public PointerDownHandler, public PointerClickHandler {
public:
  Ref<Graphic> targetGraphic;  // its body
  Ref<Graphic> graphic;        // its mark, shown while it is on
  Ref<ToggleGroup> group;
  BoundEvent<bool> onValueChanged;

  bool isOn() const { return isOn_; }
  void setIsOn(bool on);

  void onCreated() override { show(); }
  void onFieldSet() override { show(); }
  void OnPointerDown(const PointerEvent&) override {}
  void OnPointerClick(const PointerEvent& event) override {
    if (event.button == PointerEvent::Button::Left) setIsOn(!isOn_);
  }

private:
  static const Described<Toggle> kMembers;

  void show() const;
  bool isOn_ = false;
};

// At most one of its toggles is on.
class ToggleGroup : public Component {
public:
  bool allowSwitchOff = false;  // else the one that is on stays on when it is clicked

  std::vector<Ref<Toggle>> toggles() const;  // wherever they are, inactive ones too
};

}  // namespace Ostra
