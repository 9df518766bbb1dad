#pragma once

#include <string_view>

#include "objects/Component.h"

namespace Ostra {

// The only object of a name below another, itself included; none when there is none, or several.
Ref<Object> childNamed(const Object& whole, std::string_view name);

// A thing on a screen, or in a cell of a list: childComponent<Text>(cell, "Text_Name")->text = hero.name. Throws when
// it isn't there.
template <class T>
Ref<T> childComponent(Ref<Object> whole, std::string_view name) {
  const Ref<Object> object = childNamed(*whole, name);
  const Ref<T> component = object ? object->component<T>() : Ref<T>();
  if (!component) throw Error("{} has no {} '{}', or several", whole->path(), typeOf<T>().name(), name);
  return component;
}

}  // namespace Ostra
