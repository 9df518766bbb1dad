#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "objects/Object.h"

namespace Ostra {

// The components that override the same callback, such as onFrame(), in the order in which they first started running.
// A component that stops running keeps its position in the list.
class ComponentUpdateList {
public:
  explicit ComponentUpdateList(size_t number) : number_(number) {}

  void add(Component& component);  // while run() is calling components, this takes effect at the end of run()
  void remove(Component& component);
  void forget(Component& component);  // call it when the component is destroyed: its position in the list becomes free

  template <class Call>
  void run(const char* callback, const Call& call);

private:
  // An entry is the component's address. If its lowest bit is set, run() skips the component. A free entry has only
  // this bit.
  static constexpr uintptr_t kDisabled = 1;
  void takePlace(Component& component);
  void removeFreePlaces();

  size_t number_;
  std::vector<uintptr_t> places_;
  std::vector<Component*> added_;
  size_t freePlaces_ = 0;
  bool running_ = false;
};

// Removes the object from the list. Returns false if the list doesn't contain it.
bool takeOut(std::vector<Object*>& objects, const Object* object);

// Returns the path of an object or component for messages. If it no longer exists, returns "something destroyed".
std::string pathOf(Handle target);

// The object tree of a world: activation, callbacks, copying and destruction.
class Objects {
public:
  Objects() = default;
  ~Objects();

  Object& make(std::string name, Object* parent);
  Object& makePrototype(std::string name, Object* parent);
  Object& copy(const Object& original, Object* parent);
  Object& copyPrototype(const Object& original, Object* parent);
  void freePrototype(Object& root);
  const std::vector<Object*>& roots() const { return roots_; }
  std::vector<Object*>& roots() { return roots_; }

  Component& add(Object& object, const ComponentClass& componentClass);

  // Throws if the tree would become too deep, because functions that walk it are recursive.
  static void checkDepth(std::string_view name, int levels, const Object* parent);
  static int levelsOf(const Object& object);  // number of levels in its tree; 1 for an object without children

  // Call it after the object was activated, deactivated or moved in the tree. Also updates all objects below it.
  void updateActivity(Object& object);
  void updateRunning(Component& component);

  void destroy(Referable& target);
  void destroyNow(Referable& target);
  void endDestroyed();  // at the end of each frame: runs the callbacks of destroyed objects and frees their memory
  void endAll();
  void keep(Object& root) { root.persistent_ = true; }  // scene changes don't destroy it
  void endScene();  // destroys all root objects that keep() hasn't marked, with their descendants

  // Unmarks all objects that watch() has marked.
  void watchNone() { ++watch_; }
  // Marks an object of a cached list. When watchedChanges() increases, the list may be out of date.
  void watch(const Object& object) { object.watch_ = watch_; }
  bool isWatched(const Object& object) const { return object.watch_ == watch_; }
  uint64_t watchedChanges() const { return watchedChanges_; }
  void countChange(const Object& object) {
    if (isWatched(object) || (object.parent_ && isWatched(*object.parent_))) ++watchedChanges_;
  }

  void runFixedStep();
  void runFrame();
  void runAnimation();
  void runLate();
  void notifyFocus(bool focused);

private:
  friend class ComponentUpdateList;

  void create(Component& component);
  void stopRunning(Component& component);
  void runStarts();
  void attach(Object& object, Object* parent);
  void detach(Referable& target);
  void markEnding(Object& object);
  void markEnding(Component& component);
  void end(Referable& target);
  void notifyDestroyed(Component& component);
  Object& copyDetached(const Object& original, Object* parent);
  Object& copyTree(const Object& original, Object* parent, std::vector<const Object*>& copied);
  static void freeTree(Object& object);

  std::vector<Object*> roots_;
  uint32_t watch_ = 1;
  uint64_t watchedChanges_ = 0;
  ComponentUpdateList fixedSteps_{0}, frames_{1}, lates_{2}, animations_{3};
  // Components that still wait for onStart(). Some may have been destroyed or disabled since they were added.
  std::vector<Ref<Component>> starting_;
  std::vector<Referable*> ending_;  // destroyed, but their callbacks haven't run yet
  std::vector<Referable*> ended_;   // their callbacks have run; their memory is freed at the end of the frame
};

}  // namespace Ostra
