/*
 * Walks the object tree depth first and picks out the components that partOf() can present as the
 * wanted type. The searches below an object are built on walk(), whose visitor decides by its
 * result whether the children follow; the searches of the world apply them to each root in turn.
 * Loops that call a visitor go by index and read the size anew, because the visitor may add to the
 * list being walked.
 */
#pragma once

// Function templates of Object, mainly searches by type. Included by Component.h.

#include "objects/Component.h"

namespace Ostra {

template <class Visit>
void Object::walk(const Visit& visit) const {
  if (!visit(*this)) return;
  for (size_t i = 0; i < children_.size(); ++i) children_[i]->walk(visit);
}

template <class T>
Ref<T> Object::add() {
  return static_cast<T*>(add(Component::componentClass<T>()).get());
}

template <class T>
Found<T> Object::component() const {
  for (Component* component : components_)
    if (T* part = partOf<T>(*component, *component->class_)) return part;
  return nullptr;
}

template <class T>
std::vector<Found<T>> Object::components() const {
  std::vector<Found<T>> found;
  for (Component* component : components_)
    if (T* part = partOf<T>(*component, *component->class_)) found.push_back(part);
  return found;
}

template <class T, class Visit>
void Object::eachComponent(const Visit& visit) const {
  for (size_t i = 0; i < components_.size(); ++i)
    if (T* part = partOf<T>(*components_[i], *components_[i]->class_)) visit(*components_[i], *part);
}

template <class T>
Found<T> Object::componentBelow(Search search) const {
  Found<T> found = nullptr;
  walk([&](const Object& object) {
    // Once something is found, each further visit returns false at once, which ends the walk
    // without looking at more components.
    if (found || (search == Search::Active && !object.activeInTree_)) return false;
    found = object.component<T>();
    return !found;
  });
  return found;
}

template <class T>
std::vector<Found<T>> Object::componentsBelow(Search search) const {
  std::vector<Found<T>> found;
  walk([&](const Object& object) {
    // An inactive object can't have descendants that are active in the tree, so its whole subtree
    // is skipped.
    if (search == Search::Active && !object.activeInTree_) return false;
    for (Component* component : object.components_)
      if (T* part = partOf<T>(*component, *component->class_)) found.push_back(part);
    return true;
  });
  return found;
}

template <class T>
Found<T> Object::componentAbove(Search search) const {
  for (const Object* object = this; object; object = object->parent_) {
    // Goes on to the parent instead of giving up: the object may be inactive while its ancestors
    // are active.
    if (search == Search::Active && !object->activeInTree_) continue;
    if (Found<T> found = object->component<T>()) return found;
  }
  return nullptr;
}

template <class T, class Visit>
void Object::eachRunning(const Visit& visit) const {
  if (!activeInTree_) return;
  for (size_t i = 0; i < components_.size(); ++i)
    if (Component& component = *components_[i]; component.running())
      if (T* part = partOf<T>(component, *component.class_)) visit(component, *part);
  for (size_t i = 0; i < children_.size(); ++i) children_[i]->eachRunning<T>(visit);
}

// Returns the first component of type T in tree order that belongs to an active object.
template <class T>
Found<T> findComponent() {
  for (const Ref<Object>& root : rootObjects())
    if (Found<T> found = root->componentBelow<T>(Search::Active)) return found;
  return nullptr;
}

template <class T>
std::vector<Found<T>> findComponents() {
  std::vector<Found<T>> all;
  // Roots are visited in their order, so the result is in tree order.
  for (const Ref<Object>& root : rootObjects())
    for (const Found<T>& found : root->componentsBelow<T>(Search::Active)) all.push_back(found);
  return all;
}

}  // namespace Ostra
