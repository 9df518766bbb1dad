#pragma once

#include <boost/container/small_vector.hpp>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "objects/Transform.h"
#include "values/Ref.h"

namespace Ostra {

class Component;
struct ComponentClass;

// The result of a search: a handle for components, a pointer for interfaces, which aren't components themselves. Use
// the pointer only within the current call.
template <class T>
using Found = std::conditional_t<std::is_base_of_v<Referable, T>, Ref<T>, T*>;

// Whether a search includes inactive objects.
enum class Search { Active, All };

// A named object in the tree of the world, with a transform and components. Create it with makeObject() or
// instantiate().
class Object final : public Referable {
public:
  std::string name;
  std::string tag;
  int32_t layer = 0;
  Transform transform{*this};

  bool active() const { return active_; }  // whether the object itself is active; an ancestor may be inactive
  bool activeInTree() const { return activeInTree_; }  // this object and all ancestors are active; false in templates
  void setActive(bool active);

  Ref<Object> parent() const { return parent_; }
  Ref<Object> root() const;
  // What stays the same when the parent changes: the transform relative to the parent, or the transform in the world.
  enum class Keep { LocalPlace, WorldPlace };
  void setParent(Ref<Object> parent, Keep keep = Keep::WorldPlace);
  bool isBelow(const Object& other) const;  // also true for `other` itself
  // Returns whether this object comes before `other` in tree order. Parents come before their children, and siblings in
  // their order.
  bool comesBefore(const Object& other) const;

  // All children, including inactive ones. The list is a copy, so children may change while you iterate.
  std::vector<Ref<Object>> children() const;
  size_t childCount() const { return children_.size(); }
  Ref<Object> child(size_t index) const;           // throws if there is no such child
  Ref<Object> child(std::string_view path) const;  // "Panel" or "Panel/Button"; null if not found
  size_t placeAmongSiblings() const;
  void setPlaceAmongSiblings(size_t place);  // if `place` is too large, the object becomes the last sibling

  template <class T>
  Ref<T> add();
  Ref<Component> add(const ComponentClass& componentClass);
  template <class T>
  Found<T> component() const;
  template <class T>
  std::vector<Found<T>> components() const;
  // Calls visit(component, part) for each component of this object that is a T. `part` is the same component as a T&.
  // `visit` may add components, but not destroy any.
  template <class T, class Visit>
  void eachComponent(const Visit& visit) const;
  // Searches this object first, then its descendants depth first. Search::Active skips inactive objects, but finds
  // disabled components of active ones.
  template <class T>
  Found<T> componentBelow(Search search) const;
  template <class T>
  std::vector<Found<T>> componentsBelow(Search search) const;
  // Searches this object, then its ancestors.
  template <class T>
  Found<T> componentAbove(Search search) const;

  // Calls visit(component, part) for each running component that is a T, in this object and below it, in tree order.
  // `part` is the same component as a T&.
  template <class T, class Visit>
  void eachRunning(const Visit& visit) const;

  std::string path() const;  // "City/Wall/Gate"

  // Calls `visit` for the object and its descendants, depth first. If `visit` returns false, the children of that
  // object are skipped.
  template <class Visit>
  void walk(const Visit& visit) const;

private:
  friend class Objects;
  friend class Transform;
  friend class Component;
  friend class Template;

  Object() = default;
  ~Object() override = default;

  std::vector<Object*>& siblings() const;
  void countChange() const;
  Component* findComponent(const void* partFinder) const;

  bool active_ = true;
  bool activeInTree_ = false;
  bool prototype_ = false;      // belongs to a template: its components never run
  bool persistent_ = false;     // for a root object: survives scene changes, with all its descendants
  // If it equals Objects::watch_, the object is marked by Objects::watch().
  mutable uint32_t watch_ = 0;
  Object* parent_ = nullptr;
  std::vector<Object*> children_;
  boost::container::small_vector<Component*, 4> components_;
};

Ref<Object> makeObject(std::string name = {}, Ref<Object> parent = {});

// Copies the whole tree of `original`, an object of the world or of a template. The copy has the same local transform.
// References between objects and components of the tree refer to the copies, if they are in registered fields (see
// MemberTable).
Ref<Object> instantiate(const Object& original, Ref<Object> parent = {});

// Destroys an object or component. From now on, searches don't find it, and handles convert to false. At the end of the
// frame, onDisabled() and onDestroyed() are called, and its memory is freed.
void destroy(Handle objectOrComponent);
// Destroys an object or component at once: onDisabled() and onDestroyed() are called before this function returns.
void destroyNow(Handle objectOrComponent);

// Keeps the object when the scene changes. Also moves it to the root of the tree.
void keepAcrossScenes(Object& object);

// Finds only objects that are active in the tree.
Ref<Object> findObject(std::string_view name);
std::vector<Ref<Object>> rootObjects();

}  // namespace Ostra
