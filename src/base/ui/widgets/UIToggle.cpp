#include "ui/widgets/UIToggle.h"

namespace Ostra::WEFT {

void UIToggle::onCreated() {
  Toggle::onCreated();
  onValueChanged += {this, &UIToggle::raiseToggleChanged};
}

void ToggleFollower::Init() {
  if (!m_toggle) m_toggle = component<Toggle>();
  if (!m_toggle || std::exchange(listens_, true)) return;
  m_toggle->onValueChanged += {this, &ToggleFollower::onValueChanged};
}

void ToggleFollower::onCreated() {
  Init();
  if (m_toggle) show(m_toggle->isOn());
}

void ToggleFollower::onValueChanged(bool value) {
  Init();
  if (m_toggle) show(value);
}

void UIToggleColor::show(bool isOn) {
  if (m_toggle->targetGraphic) m_toggle->targetGraphic->color = isOn ? m_activeColor : m_inactiveColor;
}

void UIToggleObjects::show(bool isOn) {
  for (const Ref<Object>& object : m_activeObjs)
    if (object) object->setActive(isOn);
  for (const Ref<Object>& object : m_inactiveObjs)
    if (object) object->setActive(!isOn);
}

const MemberTable<UIToggle, Toggle> kUIToggle = Members<&UIToggle::toggleId, &UIToggle::onToggleChanged>{};

const MemberTable<ToggleFollower> kToggleFollower =
    Members<&ToggleFollower::m_toggle, &ToggleFollower::Init, &ToggleFollower::onValueChanged>{};

const MemberTable<UIToggleColor, ToggleFollower> kUIToggleColor =
    Members<&UIToggleColor::m_activeColor, &UIToggleColor::m_inactiveColor>{};

const MemberTable<UIToggleObjects, ToggleFollower> kUIToggleObjects =
    Members<&UIToggleObjects::m_activeObjs, &UIToggleObjects::m_inactiveObjs>{};

}  // namespace Ostra::WEFT
