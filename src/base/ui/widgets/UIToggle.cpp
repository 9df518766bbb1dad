#include "ui/widgets/UIToggle.h"

namespace Ostra::WEFT {

void UIToggle::onCreated() {
  Toggle::onCreated();
  onValueChanged += {this, &UIToggle::raiseToggleChanged};
}

void ToggleListener::Init() {
  if (!m_toggle) m_toggle = component<Toggle>();
  if (!m_toggle || std::exchange(listens_, true)) return;
  m_toggle->onValueChanged += {this, &ToggleListener::onValueChanged};
}

void ToggleListener::onCreated() {
  Init();
  if (m_toggle) show(m_toggle->isOn());
}

void ToggleListener::onValueChanged(bool value) {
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

const MemberTable<ToggleListener> kToggleListener =
    Members<&ToggleListener::m_toggle, &ToggleListener::Init, &ToggleListener::onValueChanged>{};

const MemberTable<UIToggleColor, ToggleListener> kUIToggleColor =
    Members<&UIToggleColor::m_activeColor, &UIToggleColor::m_inactiveColor>{};

const MemberTable<UIToggleObjects, ToggleListener> kUIToggleObjects =
    Members<&UIToggleObjects::m_activeObjs, &UIToggleObjects::m_inactiveObjs>{};

}  // namespace Ostra::WEFT
