#pragma once

#include "canvas/Toggle.h"

namespace Ostra::WEFT {

// A toggle with an id.
class UIToggle : public Toggle {
public:
  using OnToggleChanged = Callback<Ref<UIToggle>, bool>;

  int32_t toggleId = 0;
  Event<Ref<UIToggle>, bool> onToggleChanged;

  UIToggle() = default;
  UIToggle(const UIToggle&) = delete;
  void onCreated() override;

private:
  void raiseToggleChanged(bool isOn) { onToggleChanged(this, isOn); }
};

// Base of components that react to a toggle. Default: the toggle on their own object.
class ToggleListener : public Component {
public:
  Ref<Toggle> m_toggle;

  ToggleListener() = default;
  ToggleListener(const ToggleListener&) = delete;
  void Init();
  void onValueChanged(bool value);
  void onCreated() override;

protected:
  virtual void show(bool isOn) = 0;

private:
  bool listens_ = false;
};

// Changes the colour of the toggle's target graphic.
class UIToggleColor : public ToggleListener {
public:
  Color m_activeColor;
  Color m_inactiveColor{0.5f, 0.5f, 0.5f};

protected:
  void show(bool isOn) override;
};

// Shows some objects while the toggle is on, and others while it is off.
class UIToggleObjects : public ToggleListener {
public:
  std::vector<Ref<Object>> m_activeObjs, m_inactiveObjs;

protected:
  void show(bool isOn) override;
};

}  // namespace Ostra::WEFT
