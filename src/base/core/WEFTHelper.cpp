#include "core/WEFTHelper.h"

namespace Ostra::WEFTHelper {

Ref<Object> AddChild(Ref<Object> parent, Prefab prefab, bool isScaleOne) {
  const Ref<Object> child = prefab ? instantiate(*prefab, parent) : makeObject({}, parent);
  child->transform.setLocalPosition(vec3(0));
  child->transform.setLocalAngles(vec3(0));
  if (isScaleOne) child->transform.setLocalScale(vec3(1));
  if (parent) child->layer = parent->layer;
  return child;
}

Ref<Object> GetChildComponentAndAddChild(Ref<Object> parent, Prefab prefab, size_t i, bool isActive) {
  while (parent->childCount() <= i) AddChild(parent, prefab);
  const Ref<Object> child = parent->child(i);
  child->setActive(isActive);
  return child;
}

void SetChildActive(Ref<Object> parent, size_t i, bool isActive) {
  const auto children = parent->children();
  for (; i < children.size(); ++i) children[i]->setActive(isActive);
}

void SetChildsActive(Ref<Object> go, bool value) { SetChildActive(go, 0, value); }

void SetLayer(Ref<Object> go, int32_t layer) {
  go->layer = layer;
  SetChildLayer(go, layer);
}

void SetChildLayer(Ref<Object> go, int32_t layer) {
  for (const Ref<Object>& child : go->children()) SetLayer(child, layer);
}

std::string GetHierarchy(Ref<Object> go) {
  std::string names = go->name;
  for (Ref<Object> above = go->parent(); above; above = above->parent()) names = above->name + '\\' + names;
  return names;
}

}  // namespace Ostra::WEFTHelper
