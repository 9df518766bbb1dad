#pragma once

#include "core/WEFTHelper.h"
#include "hotscript/HotScriptAdaptors.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra {

// Versions of WEFTHelper's functions for components that are written in the script module. T is the client's proxy
// class for such a component.
namespace WEFTHelper {

template <class T>
std::shared_ptr<T> GetHotComponent(Ref<Object> go) {  // null: there is no such object of the module
  using Scripts::HotScript::UI::Adaptor::IHotScriptBehaviour;
  IHotScriptBehaviour* const adaptor = go->component<IHotScriptBehaviour>();
  const HotObject instance = adaptor ? adaptor->Instance() : HotObject();
  return instance ? std::make_shared<T>(instance) : nullptr;
}

template <class T>
std::shared_ptr<T> AddHotChild(Ref<Object> parent, Prefab prefab, bool isActive = true, bool isScaleOne = true) {
  const Ref<Object> child = AddChild(parent, prefab, isScaleOne);
  // The module's object is initialised when the component becomes active for the first time.
  child->setActive(true);
  const std::shared_ptr<T> component = GetHotComponent<T>(child);
  if (!component) EventHelper::DoException("未找到类型的脚本:{}", typeOf<T>().name());
  child->setActive(isActive);
  return component;
}

template <class T>
std::shared_ptr<T> GetChildHotComponentAndAddChild(Ref<Object> parent, Prefab prefab, size_t i, bool isActive = true) {
  return GetHotComponent<T>(GetChildComponentAndAddChild(parent, prefab, i, isActive));
}

}  // namespace WEFTHelper

// Returns the module's object behind an open screen. It is empty for the client's own screens, and if the screen isn't
// open.
inline HotObject GetHotUI(const std::string& uiID) {
  using Scripts::HotScript::UI::Adaptor::HotScriptBaseWidgetAdaptor;
  const Ref<KvLib::BaseWidget> widget = screens().Get(uiID);
  auto* const adaptor = widget ? dynamic_cast<HotScriptBaseWidgetAdaptor*>(widget.get()) : nullptr;
  return adaptor ? adaptor->Instance() : HotObject();
}

}  // namespace Ostra
