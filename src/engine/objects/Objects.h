#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "objects/Object.h"

namespace Ostra {

// The components that declare one of the callbacks of a frame, in the order in which they were first enabled. One that
// is switched off keeps its place.
class CallbackList {
public:
  explicit CallbackList(size_t number) : number_(number) {}

  void add(Component& component);  // joins from the next pass on, when one is running
  void remove(Component& component);
  void forget(Component& component);  // it ends: its place is free

  template <class Call>
  void run(const char* callback, const Call& call);

private:
  // A place holds its component's address, with the lowest bit set while it is switched off.
  static constexpr uintptr_t kOff = 1;
  void takePlace(Component& component);
  void tidy();

  size_t number_;
  std::vector<uintptr_t> places_;
  std::vector<Component*> joining_;
  size_t freePlaces_ = 0;
  bool running_ = false;
};

bool takeOut(std::vector<Object*>& objects, const Object* object);  // false when it isn't there

// Where an object or component is, for messages: also of one that may have ended meanwhile.
std::string pathOf(Handle target);

// The tree of a world, and what keeps it going: activation, callbacks, copies, ends.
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

  // Throws where that would lie too deep: whoever goes through a tree calls himself for each level.
  static void checkDepth(std::string_view name, int levels, const Object* parent);
  static int levelsOf(const Object& object);  // with its own

  void updateActivity(Object& object);  // after a change above it or of its own switch
  void updateRunning(Component& component);

  void destroy(Referable& target);
  void destroyNow(Referable& target);
  void endDestroyed();
  void endAll();
  void keep(Object& root) { root.persistent_ = true; }
  void endScene();  // all that isn't kept

  // For one who keeps a list of objects: watchedChanges() counts whenever one of these, or a child of one, comes, goes,
  // changes its place among its siblings, is switched, or when one gets or loses a component.
  void watchNone() { ++watch_; }
  void watch(const Object& object) { object.watch_ = watch_; }
  bool isWatched(const Object& object) const { return object.watch_ == watch_; }
  uint64_t watchedChanges() const { return watchedChanges_; }
  void noteChange(const Object& object) {
    if (isWatched(object) || (object.parent_ && isWatched(*object.parent_))) ++watchedChanges_;
  }

  void runFixedStep();
  void runFrame();
  void runAnimation();
  void runLate();
  void tellFocus(bool focused);

private:
  friend class CallbackList;

  void create(Component& component);
  void stopRunning(Component& component);
  void runStarts();
  void attach(Object& object, Object* parent);
  void detach(Referable& target);
  void markEnding(Object& object);
  void markEnding(Component& component);
  void end(Referable& target);
  void tellDestroyed(Component& component);
  Object& copyDetached(const Object& original, Object* parent);
  Object& copyTree(const Object& original, Object* parent, std::vector<const Object*>& copied);
  static void freeTree(Object& object);

  std::vector<Object*> roots_;
  uint32_t watch_ = 1;
  uint64_t watchedChanges_ = 0;
  CallbackList fixedSteps_{0}, frames_{1}, lates_{2}, animations_{3};
  std::vector<Ref<Component>> starting_;  // some may have ended or been switched off since
  std::vector<Referable*> ending_;        // destroyed, callbacks still to come
  std::vector<Referable*> ended_;         // memory to free when the frame is over
};

}  // namespace Ostra
