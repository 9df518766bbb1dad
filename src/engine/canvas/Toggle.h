#pragma once

#include "canvas/Graphic.h"
#include "canvas/PointerEvent.h"
#include "canvas/TemplateBoundEvent.h"

namespace Ostra {

class ToggleGroup;

// An on/off switch that a click changes.
class Toggle : public Component, public PointerDownHandler, public PointerClickHandler {
public:
  Ref<Graphic> targetGraphic;  // the background
  Ref<Graphic> graphic;        // the check mark, visible while it is on
  Ref<ToggleGroup> group;
  TemplateBoundEvent<bool> onValueChanged;

  bool isOn() const { return isOn_; }
  void setIsOn(bool on);

  void onCreated() override { show(); }
  void onFieldSet() override { show(); }
  void OnPointerDown(const PointerEvent&) override {}
  void OnPointerClick(const PointerEvent& event) override {
    if (event.button == PointerEvent::Button::Left) setIsOn(!isOn_);
  }

private:
  static const MemberTable<Toggle> kMembers;

  void show() const;
  bool isOn_ = false;
};

// A group of toggles of which at most one is on.
class ToggleGroup : public Component {
public:
  bool allowSwitchOff = false;  // false: clicking the toggle that is on doesn't switch it off

  std::vector<Ref<Toggle>> toggles() const;  // all toggles of the group, including inactive ones
};

}  // namespace Ostra
