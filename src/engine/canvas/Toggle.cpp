#include "canvas/Toggle.h"

namespace Ostra {

void Toggle::show() const {
  if (graphic) graphic->setEnabled(isOn_);
}

void Toggle::setIsOn(bool on) {
  if (on == isOn_) return;
  if (!on && group && !group->allowSwitchOff && running()) {
    // The last toggle that is on can only be switched off by switching on another toggle.
    bool another = false;
    for (const Ref<Toggle>& other : group->toggles()) another = another || (other.get() != this && other->isOn_);
    if (!another) return;
  }
  isOn_ = on;
  show();
  if (on && group)
    for (const Ref<Toggle>& other : group->toggles())
      if (other && other.get() != this) other->setIsOn(false);
  onValueChanged(on);
}

std::vector<Ref<Toggle>> ToggleGroup::toggles() const {
  std::vector<Ref<Toggle>> own;
  for (const Ref<Toggle>& toggle : object().root()->componentsBelow<Toggle>(Search::All))
    if (toggle->group.get() == this) own.push_back(toggle);
  return own;
}

const MemberTable<Toggle> Toggle::kMembers = {
    {"isOn", &Toggle::isOn_},
    Members<&Toggle::targetGraphic, &Toggle::graphic, &Toggle::group, &Toggle::onValueChanged>{},
    {"SetIsOn", &Toggle::setIsOn},
};

const MemberTable<ToggleGroup> kToggleGroup = Members<&ToggleGroup::allowSwitchOff>{};

}  // namespace Ostra
