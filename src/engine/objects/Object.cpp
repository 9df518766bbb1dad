/*
 * Moves objects around the tree, finds them by name or path, and passes creation, copying and
 * destruction on to the Objects of the current world. The tree is held twice, as parent_ and as
 * the parent's children_ or the world's list of roots, and both must change together. Changes to
 * the active flag or the parent end in Objects::updateActivity(), which may run callbacks, so it
 * comes last.
 */
#include "objects/Object.h"

#include <algorithm>

#include "objects/Component.h"
#include "objects/Objects.h"
#include "world/World.h"

namespace Ostra {

void Object::setActive(bool active) {
  if (active_ == active) return;
  active_ = active;
  if (!prototype_) World::current().objects().updateActivity(*this);
}

Ref<Object> Object::root() const {
  const Object* top = this;
  while (top->parent_) top = top->parent_;
  return const_cast<Object*>(top);
}

void Object::countChange() const {
  if (!prototype_) World::current().objects().countChange(*this);
}

std::vector<Object*>& Object::siblings() const {
  return parent_ ? parent_->children_ : World::current().objects().roots();
}

bool Object::isBelow(const Object& other) const {
  const Object* each = this;
  while (each && each != &other) each = each->parent_;
  return each != nullptr;
}

bool Object::comesBefore(const Object& other) const {
  const auto depthOf = [](const Object* object) {
    int depth = 0;
    while ((object = object->parent_)) ++depth;
    return depth;
  };
  const int own = depthOf(this), others = depthOf(&other);
  const Object *a = this, *b = &other;
  // Raises the deeper object to the depth of the other: with depths 3 and 1, a climbs twice and b
  // stays. If they then meet, one is an ancestor of the other, and the shallower comes first.
  // Otherwise both climb until they are siblings, whose places decide.
  for (int depth = own; depth > others; --depth) a = a->parent_;
  for (int depth = others; depth > own; --depth) b = b->parent_;
  if (a == b) return own < others;
  while (a->parent_ != b->parent_) {
    a = a->parent_;
    b = b->parent_;
  }
  return a->placeAmongSiblings() < b->placeAmongSiblings();
}

void Object::setParent(Ref<Object> parent, Keep keep) {
  Object* const next = parent.get();
  // A null reference with a nonzero id once referred to an object. It must not pass for an
  // intended move to the root.
  if (!next && parent.id() != 0) throw MissingObject("{} can't move: its new parent was destroyed", path());
  if (next == parent_) return;
  if (isEnding()) throw MissingObject("{} can't move: it was destroyed", path());
  if (next && next->isBelow(*this)) throw Error("{} can't have itself or a descendant as its parent", path());
  // The last check before the tree changes, so a move that is refused leaves everything as it was.
  if (next) Objects::checkDepth(name, Objects::levelsOf(*this), next);

  // The world values must be read while the old parent still applies.
  const vec3 position = transform.position();
  const quat rotation = transform.rotation();
  const vec3 scale = transform.scale();
  // siblings() depends on parent_, so the object leaves the old list before the assignment and
  // enters the new one after it.
  takeOut(siblings(), this);
  parent_ = next;
  siblings().push_back(this);
  countChange();
  transform.markMoved();
  if (keep == Keep::WorldPlace) {
    // A world scale of 6 below a parent scale of 2 gives a local 3. Where the parent's scale is 0,
    // the world value is used undivided.
    const vec3 above = next ? next->transform.scale() : vec3(1);
    transform.setLocalScale({above.x != 0 ? scale.x / above.x : scale.x, above.y != 0 ? scale.y / above.y : scale.y,
        above.z != 0 ? scale.z / above.z : scale.z});
    transform.setRotation(rotation);
    transform.setPosition(position);
  }
  if (!prototype_) World::current().objects().updateActivity(*this);
}

std::vector<Ref<Object>> Object::children() const { return {children_.begin(), children_.end()}; }

Ref<Object> Object::child(size_t index) const {
  if (index >= children_.size())
    throw Error("{} has {} children, so there is no child {}", path(), children_.size(), index);
  return children_[index];
}

Ref<Object> Object::child(std::string_view path) const {
  const size_t slash = path.find('/');
  const std::string_view first = path.substr(0, slash);
  for (Object* each : children_) {
    if (each->name != first) continue;
    if (slash == std::string_view::npos) return each;
    // If the rest of the path isn't found here, the search goes on with the next sibling of the
    // same name.
    if (const Ref<Object> found = each->child(path.substr(slash + 1))) return found;
  }
  return {};
}

size_t Object::placeAmongSiblings() const {
  const auto& all = siblings();
  return static_cast<size_t>(std::find(all.begin(), all.end(), this) - all.begin());
}

void Object::setPlaceAmongSiblings(size_t place) {
  auto& all = siblings();
  if (!takeOut(all, this)) return;  // the object was destroyed, or it is the root of a template
  all.insert(all.begin() + static_cast<std::ptrdiff_t>(std::min(place, all.size())), this);
  countChange();
}

Ref<Component> Object::add(const ComponentClass& componentClass) {
  return World::current().objects().add(*this, componentClass);
}

std::string Object::path() const { return parent_ ? parent_->path() + "/" + name : name; }

Ref<Object> makeObject(std::string name, Ref<Object> parent) {
  if (!parent && parent.id() != 0) throw MissingObject("'{}' can't be created: its parent was destroyed", name);
  return World::current().objects().make(std::move(name), parent.get());
}

Ref<Object> instantiate(const Object& original, Ref<Object> parent) {
  if (!parent && parent.id() != 0) throw MissingObject("'{}' can't be copied: its parent was destroyed", original.name);
  return World::current().objects().copy(original, parent.get());
}

void destroy(Handle target) {
  if (target) World::current().objects().destroy(*target.reachable());
}

void destroyNow(Handle target) {
  // After destroy() the handle converts to false, but the target is still reachable, and its
  // waiting callbacks can be run early.
  if (Referable* reachable = target.reachable()) World::current().objects().destroyNow(*reachable);
}

void keepAcrossScenes(Object& object) {
  // First makes it a root, because endScene() looks at persistent_ only in roots.
  object.setParent(nullptr);
  World::current().objects().keep(object);
}

Ref<Object> findObject(std::string_view name) {
  const Object* found = nullptr;
  for (const Object* root : World::current().objects().roots())
    root->walk([&](const Object& object) {
      if (found || !object.activeInTree()) return false;
      if (object.name == name) found = &object;
      return !found;
    });
  return const_cast<Object*>(found);
}

std::vector<Ref<Object>> rootObjects() {
  const auto& roots = World::current().objects().roots();
  return {roots.begin(), roots.end()};
}

}  // namespace Ostra
