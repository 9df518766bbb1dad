#pragma once

#include <string_view>

#include "objects/Component.h"

namespace Ostra {

// Returns the only object with this name in a tree. Null if there is none, or more than one.
Ref<Object> childNamed(const Object& whole, std::string_view name);

// Returns a component on a screen or in a list cell: childComponent<Text>(cell, "Text_Name")->text = hero.name. Throws
// if there isn't exactly one object with this name, or if it has no such component.
template <class T>
Ref<T> childComponent(Ref<Object> whole, std::string_view name) {
  const Ref<Object> object = childNamed(*whole, name);
  const Ref<T> component = object ? object->component<T>() : Ref<T>();
  if (!component) throw Error("{} must contain exactly one {} '{}'", whole->path(), typeOf<T>().name(), name);
  return component;
}

}  // namespace Ostra
