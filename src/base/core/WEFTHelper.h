#pragma once

#include <string>
#include <vector>

#include "core/EventHelper.h"
#include "objects/Component.h"
#include "objects/Template.h"

namespace Ostra {

// The object of which copies are made. It is part of the scene or of a template.
class Prefab {
public:
  Prefab(std::nullptr_t = nullptr) {}
  Prefab(const Object& object) : original_(&object) {}
  Prefab(const Ref<Object>& object) : original_(object.get()) {}
  Prefab(const Template& original) : Prefab(original.root()) {}
  Prefab(const std::shared_ptr<Template>& original) : original_(original ? &original->root() : nullptr) {}

  explicit operator bool() const { return original_ != nullptr; }
  const Object& operator*() const { return *original_; }

private:
  const Object* original_ = nullptr;
};

// Helpers for object trees. Without a parent, new objects are created at the top level of the scene.
namespace WEFTHelper {

// Creates a copy of the prefab below the parent, at its origin and without rotation. The copy gets the parent's layer,
// but its children keep their layers. Without a prefab, creates an empty object. `isScaleOne`: true sets the scale to
// 1, false keeps the scale of the prefab.
Ref<Object> AddChild(Ref<Object> parent, Prefab prefab = {}, bool isScaleOne = true);
template <class T>
Ref<T> AddChild(Ref<Object> parent, Prefab prefab, bool isScaleOne = true) {
  const Ref<T> component = AddChild(parent, prefab, isScaleOne)->template component<T>();
  if (!component) EventHelper::DoException("未找到类型的脚本:{}", typeOf<T>().name());
  return component;
}

// Returns the child with this index. Creates it from the prefab if there are fewer children.
Ref<Object> GetChildComponentAndAddChild(Ref<Object> parent, Prefab prefab, size_t i, bool isActive = true);
template <class T>
Ref<T> GetChildComponentAndAddChild(Ref<Object> parent, Prefab prefab, size_t i, bool isActive = true) {
  return GetChildComponentAndAddChild(parent, prefab, i, isActive)->template component<T>();
}

// Activates or deactivates child i and all later children.
void SetChildActive(Ref<Object> parent, size_t i, bool isActive);
void SetChildsActive(Ref<Object> go, bool value);

// Shows a child for each element of `datas`, and calls `setDataFunction(script, data, index)` to fill it. Existing
// children are reused. Children that aren't needed are hidden.
template <class ScriptT, class Datas, class Fill>
void SetData(Ref<Object> parent, Prefab prefab, const Datas& datas, const Fill& setDataFunction) {
  size_t i = 0;
  for (const auto& data : datas) {
    const Ref<ScriptT> script = GetChildComponentAndAddChild<ScriptT>(parent, prefab, i);
    EventHelper::Do([&] { setDataFunction(script, data, static_cast<int>(i)); });
    ++i;
  }
  SetChildActive(parent, i, false);
}

template <class T>
void SetActive(const std::vector<Ref<T>>& componentList, bool value) {
  for (const Ref<T>& component : componentList)
    if (component) component->object().setActive(value);
}

void SetLayer(Ref<Object> go, int32_t layer);       // sets the layer of the object and all descendants
void SetChildLayer(Ref<Object> go, int32_t layer);  // sets the layer of all descendants

inline Ref<Object> GetRoot(Ref<Object> go) { return go->root(); }
inline bool IsChild(Ref<Object> parent, Ref<Object> child) { return parent && child && child->isBelow(*parent); }
template <class T>
Found<T> FindInParents(Ref<Object> go) {
  return go->template componentAbove<T>(Search::All);
}
// Returns the components of the object and all its descendants, also inactive ones.
template <class T>
std::vector<Found<T>> GetComponents(Ref<Object> go) {
  return go->template componentsBelow<T>(Search::All);
}

inline std::string GetGameObjectPath(Ref<Object> go) { return go ? go->path() : ""; }
std::string GetHierarchy(Ref<Object> go);  // names of all parents and the object, separated by backslashes

inline void Destroy(Handle objectOrComponent) {
  if (objectOrComponent) destroy(objectOrComponent);
}

}  // namespace WEFTHelper

}  // namespace Ostra
