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

// What a search gives: a handle for components, a plain pointer (for use within the call) for interfaces beside them.
template <class T>
using Found = std::conditional_t<std::is_base_of_v<Referable, T>, Ref<T>, T*>;

// Whether a search goes into inactive objects.
enum class Search { Active, All };

// A named thing in the tree of the world, with its place and its components. Made by makeObject() and instantiate().
class Object final : public Referable {
public:
  std::string name;
  std::string tag;
  int32_t layer = 0;
  Transform transform{*this};

  bool active() const { return active_; }              // its own switch
  bool activeInTree() const { return activeInTree_; }  // its own and those of all ancestors
  void setActive(bool active);

  Ref<Object> parent() const { return parent_; }
  Ref<Object> root() const;
  enum class Keep { LocalPlace, WorldPlace };
  void setParent(Ref<Object> parent, Keep keep = Keep::WorldPlace);
  bool isBelow(const Object& other) const;      // or is it itself
  bool comesBefore(const Object& other) const;  // in the order of the tree: parents first, then as siblings stand

  // Children, inactive ones too. The list is a copy: it may be walked while they come and go.
  std::vector<Ref<Object>> children() const;
  size_t childCount() const { return children_.size(); }
  Ref<Object> child(size_t index) const;           // throws when there are fewer
  Ref<Object> child(std::string_view path) const;  // "Panel" or "Panel/Button"; none when there is none
  size_t placeAmongSiblings() const;
  void setPlaceAmongSiblings(size_t place);  // beyond the last: the last

  template <class T>
  Ref<T> add();
  Ref<Component> add(const ComponentClass& componentClass);
  template <class T>
  Found<T> component() const;
  template <class T>
  std::vector<Found<T>> components() const;
  // Calls visit(component, part) for each of its own that is a T. Without a list: it may add some, but end none.
  template <class T, class Visit>
  void eachComponent(const Visit& visit) const;
  // This object's own first, then depth first. Active skips what is inactive in the tree; switched-off components of
  // active objects are found either way.
  template <class T>
  Found<T> componentBelow(Search search) const;
  template <class T>
  std::vector<Found<T>> componentsBelow(Search search) const;
  // This object's own, or the nearest ancestor's.
  template <class T>
  Found<T> componentAbove(Search search) const;

  // Calls visit(component, part) for each running component here and below that is a T, in the order of the tree.
  template <class T, class Visit>
  void eachRunning(const Visit& visit) const;

  std::string path() const;  // "City/Wall/Gate"

  // The object and all below it, depth first, while `visit` says true for going deeper.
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
  void noteChange() const;
  Component* findComponent(const void* partFinder) const;

  bool active_ = true;
  bool activeInTree_ = false;
  bool prototype_ = false;      // belongs to a template: its callbacks never run
  bool persistent_ = false;     // survives scene changes, with all below it
  mutable uint32_t watch_ = 0;  // see Objects::watch
  Object* parent_ = nullptr;
  std::vector<Object*> children_;
  boost::container::small_vector<Component*, 4> components_;
};

Ref<Object> makeObject(std::string name = {}, Ref<Object> parent = {});

// A copy of the whole tree below `original`, which may be an object of the world or a template's prototype. References
// inside it point into the copy. The placement is kept relative to the new parent.
Ref<Object> instantiate(const Object& original, Ref<Object> parent = {});

// Gone for every search and handle at once; the callbacks and the memory follow at the end of the frame.
void destroy(Handle objectOrComponent);
// The callbacks run and the handles empty inside the call.
void destroyNow(Handle objectOrComponent);

// Moves it to the top of the tree, where scene changes leave it alone.
void keepAcrossScenes(Object& object);

// Active in the tree only.
Ref<Object> findObject(std::string_view name);
std::vector<Ref<Object>> rootObjects();

}  // namespace Ostra
