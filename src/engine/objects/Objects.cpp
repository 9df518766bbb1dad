/*
 * Carries objects and components through their lives: creation, copying, switching on and off, the
 * callbacks of each frame, and destruction. updateActivity() spreads a change down the tree,
 * create() and updateRunning() turn it into callbacks, and updateRunning() enters the component in
 * a ComponentUpdateList for each frame callback that it has. Destruction has three stages:
 * detach() takes the target out of the tree and marks it, end() makes its last callbacks, and
 * endDestroyed() frees the memory. Until that last stage, raw pointers held by a loop can still be
 * asked isEnding().
 */
#include "objects/Objects.h"

#include <algorithm>

#include "objects/Component.h"
#include "objects/Routines.h"
#include "world/Log.h"
#include "world/MainThread.h"
#include "world/World.h"

namespace Ostra {

namespace {

// Calls a callback and catches its exceptions. The error is logged with the component's path.
template <class Call>
void guard(const Component& component, const char* callback, const Call& call) {
  try {
    call();
  } catch (...) {
    Log::currentException(fmt::format("{} of {}", callback, component.path()));
  }
}

template <class T>
using List = boost::container::small_vector<T*, 8>;

}  // namespace

// Searches from both ends, because most removed objects are near the start or the end of the list.
bool takeOut(std::vector<Object*>& objects, const Object* object) {
  const size_t count = objects.size();
  // With 5 objects the places are tried in the order 4, 0, 3, 1, 2. Rounding up makes sure that
  // the middle one of an odd count is reached.
  for (size_t i = 0; i < (count + 1) / 2; ++i)
    for (const size_t place : {count - 1 - i, i})
      if (objects[place] == object) {
        objects.erase(objects.begin() + static_cast<std::ptrdiff_t>(place));
        return true;
      }
  return false;
}

std::string pathOf(Handle target) {
  const Referable* const there = target.reachable();
  if (const auto* component = dynamic_cast<const Component*>(there)) return component->path();
  if (const auto* object = dynamic_cast<const Object*>(there)) return object->path();
  return "something destroyed";
}

// --- The components of a frame callback.

void ComponentUpdateList::add(Component& component) {
  // During run() the places must stay as they are, so new components wait in added_ and get their
  // first call in the next run. A component that was switched off and on again within the run
  // waits too.
  if (running_)
    added_.push_back(&component);
  else
    takePlace(component);
}

void ComponentUpdateList::takePlace(Component& component) {
  uint32_t& place = component.places_[number_];
  // A component that was switched off keeps its place, so it returns to the same position in the
  // call order. Storing the bare address also clears kDisabled.
  if (place == Component::kNoPlace) {
    place = static_cast<uint32_t>(places_.size());
    places_.push_back(0);
  }
  places_[place] = reinterpret_cast<uintptr_t>(&component);
}

void ComponentUpdateList::remove(Component& component) {
  std::erase(added_, &component);
  const uint32_t place = component.places_[number_];
  // Only sets a flag in the stored address, because run() may be in the middle of the list.
  if (place != Component::kNoPlace) places_[place] |= kDisabled;
}

void ComponentUpdateList::forget(Component& component) {
  std::erase(added_, &component);
  uint32_t& place = component.places_[number_];
  if (place == Component::kNoPlace) return;
  // The address goes, since the memory will be freed, but the entry stays so that the places of
  // other components and the index in run() remain valid. removeFreePlaces() closes the gap later.
  places_[place] = kDisabled;
  place = Component::kNoPlace;
  ++freePlaces_;
}

template <class Call>
void ComponentUpdateList::run(const char* callback, const Call& call) {
  running_ = true;
  const size_t count = places_.size();
  for (size_t i = 0; i < count;) {
    // One try block covers all calls up to the next exception. The failed call is logged and skipped.
    try {
      for (; i < count; ++i)
        if (!(places_[i] & kDisabled)) call(*reinterpret_cast<Component*>(places_[i]));
    } catch (...) {
      // i++ steps past the failed call, which would otherwise be repeated. The flag is masked out
      // because the component may have switched itself off before it threw; if it was destroyed,
      // no address is left.
      const auto* failed = reinterpret_cast<Component*>(places_[i++] & ~kDisabled);
      Log::currentException(fmt::format("{} of {}", callback, failed ? failed->path() : "a destroyed component"));
    }
  }
  running_ = false;
  for (Component* component : std::exchange(added_, {})) takePlace(*component);
  removeFreePlaces();
}

void ComponentUpdateList::removeFreePlaces() {
  // Moving the entries pays only when many are free: 64 free of 128 are removed, but 64 of 200
  // stay, and so do 63 of 70.
  if (freePlaces_ < 64 || freePlaces_ < places_.size() / 2) return;
  size_t next = 0;
  for (const uintptr_t place : places_) {
    auto* component = reinterpret_cast<Component*>(place & ~kDisabled);
    if (!component) continue;
    component->places_[number_] = static_cast<uint32_t>(next);
    places_[next++] = place;
  }
  places_.resize(next);
  freePlaces_ = 0;
}

// --- Creating and copying.

int Objects::levelsOf(const Object& object) {
  int below = 0;
  for (const Object* child : object.children_) below = std::max(below, levelsOf(*child));
  return below + 1;
}

void Objects::checkDepth(std::string_view name, int levels, const Object* parent) {
  constexpr int kMost = 500;  // far more than the object tree of any screen has
  // levels starts with the height of the new subtree: 3 levels placed below a parent at the third
  // level make 6.
  for (const Object* above = parent; above; above = above->parent_) ++levels;
  if (levels > kMost) throw Error("'{}' can't be {} levels deep: the maximum is {}", name, levels, kMost);
}

Objects::~Objects() {
  for (Referable* each : ended_) delete each;
}

Object& Objects::make(std::string name, Object* parent) {
  checkMainThread();
  if (!World::current().playing()) throw Error("'{}' can't be created: the world is ending", name);
  checkDepth(name, 1, parent);
  auto* object = new Object;
  object->name = std::move(name);
  attach(*object, parent);
  updateActivity(*object);
  return *object;
}

Object& Objects::makePrototype(std::string name, Object* parent) {
  auto* object = new Object;
  object->name = std::move(name);
  object->prototype_ = true;
  object->parent_ = parent;
  if (parent) parent->children_.push_back(object);
  return *object;
}

void Objects::attach(Object& object, Object* parent) {
  object.parent_ = parent;
  (parent ? parent->children_ : roots_).push_back(&object);
}

Object& Objects::copy(const Object& original, Object* parent) {
  checkMainThread();
  if (!World::current().playing()) throw Error("'{}' can't be copied: the world is ending", original.name);
  checkDepth(original.name, levelsOf(original), parent);
  // The copy joins the tree only when it is complete. So an object can be copied below itself
  // without the copy being copied again, and onCreated() and onEnabled() don't run before the
  // references are set.
  Object& copy = copyDetached(original, parent);
  attach(copy, parent);
  updateActivity(copy);
  return copy;
}

Object& Objects::copyPrototype(const Object& original, Object* parent) {
  Object& copy = copyDetached(original, parent);
  copy.walk([](const Object& object) { return const_cast<Object&>(object).prototype_ = true; });
  if (parent) parent->children_.push_back(&copy);
  return copy;
}

Object& Objects::copyDetached(const Object& original, Object* parent) {
  std::vector<const Object*> copied;
  copied.reserve(64);
  // While the tree is copied, the slot of each original is pointed to its copy. This must be
  // complete before any handle is followed, because a handle may refer to an object that is copied
  // later.
  Object& copy = copyTree(original, parent, copied);

  // References to copied objects now refer to the copies. Other references stay.
  for (const Object* object : copied) {
    const auto* copyOfObject = static_cast<Object*>(object->slot_->copy);
    for (Component* component : copyOfObject->components_) {
      const Type& type = component->type();
      if (!type.anyFieldHoldsHandles()) continue;
      type.visitFields(
          component->class_->whole(*component), [](Handle& handle, void*) { handle.followCopy(); }, nullptr);
    }
  }
  // The slots are used again by later copies: a pointer left here could make them redirect
  // references to this copy.
  for (const Object* object : copied) {
    object->slot_->copy = nullptr;
    for (const Component* component : object->components_) component->slot_->copy = nullptr;
  }
  return copy;
}

Object& Objects::copyTree(const Object& original, Object* parent, std::vector<const Object*>& copied) {
  auto* copy = new Object;
  copy->name = original.name;
  copy->tag = original.tag;
  copy->layer = original.layer;
  copy->active_ = original.active_;
  copy->parent_ = parent;
  copy->transform.copyFrom(original.transform);
  original.slot_->copy = copy;
  copied.push_back(&original);

  for (const Component* component : original.components_) {
    if (!component->class_->copy) {
      Log::error("{} can't be copied: its class has no copy constructor and no default constructor", component->path());
      continue;
    }
    Component* own = component->class_->copy(*component);
    own->object_ = copy;
    own->class_ = component->class_;
    component->slot_->copy = own;
    copy->components_.push_back(own);
    if (ComputedTransformProvider* provider = partOf<ComputedTransformProvider>(*own, *own->class_))
      copy->transform.provider_ = provider;
  }
  copy->children_.reserve(original.children_.size());
  for (const Object* child : original.children_) copy->children_.push_back(&copyTree(*child, copy, copied));
  return *copy;
}

Component& Objects::add(Object& object, const ComponentClass& componentClass) {
  checkMainThread();
  if (!componentClass.make) throw Error("A {} can't be created without arguments", componentClass.type().name());
  if (object.isEnding())
    throw MissingObject("{} was destroyed, so no {} can be added to it", object.path(), componentClass.type().name());
  Component* component = componentClass.make();
  component->object_ = &object;
  component->class_ = &componentClass;
  object.components_.push_back(component);
  countChange(object);
  if (ComputedTransformProvider* provider = partOf<ComputedTransformProvider>(*component, componentClass)) {
    object.transform.provider_ = provider;
    const vec3 position = object.transform.position_;
    // In a template, x and y are 0 if no position is given. The provider then computes the position from its own
    // fields.
    if (object.prototype_ && vec2(position) == vec2(0))
      object.transform.markMoved();
    else
      object.transform.setLocalPosition(position);
  }
  if (object.activeInTree_) {
    create(*component);
    updateRunning(*component);
  }
  return *component;
}

// --- Activity.

// Callbacks may change the tree, so this iterates over copies of the lists. Removed objects are skipped; added ones
// were already updated when they were added.
void Objects::updateActivity(Object& object) {
  if (object.prototype_ || object.isEnding()) return;
  const bool active = object.active_ && (!object.parent_ || object.parent_->activeInTree_);
  if (active == object.activeInTree_) return;
  object.activeInTree_ = active;
  countChange(object);
  for (Component* component : List<Component>(object.components_.begin(), object.components_.end())) {
    if (object.activeInTree_ != active) return;  // a callback has changed it back
    if (component->isEnding()) continue;
    if (active) create(*component);
    updateRunning(*component);
  }
  for (Object* child : List<Object>(object.children_.begin(), object.children_.end())) {
    if (object.activeInTree_ != active) return;
    // A child that a callback has moved or destroyed is judged by its present state, because the
    // call reads its parent and its flags anew.
    updateActivity(*child);
  }
}

void Objects::create(Component& component) {
  if (component.created_ || component.isEnding()) return;
  // Set before the callback, which may itself change the activity and lead back here.
  component.created_ = true;
  if (component.has(Callbacks::Created)) guard(component, "onCreated", [&] { component.onCreated(); });
}

void Objects::updateRunning(Component& component) {
  const bool runs =
      component.enabled_ && component.object_->activeInTree_ && component.created_ && !component.isEnding();
  // Disabling the component alone doesn't stop its routines here; an inactive object does.
  if (component.hasRoutines_ && !component.object_->activeInTree_) World::current().routines().stop(component);
  if (runs == component.running_) return;
  if (!runs) return stopRunning(component);

  // The state is complete before onEnabled(): if the callback disables the component,
  // stopRunning() finds the lists filled and can undo it.
  component.running_ = true;
  if (component.has(Callbacks::FixedStep)) fixedSteps_.add(component);
  if (component.has(Callbacks::Frame)) frames_.add(component);
  if (component.has(Callbacks::Late)) lates_.add(component);
  if (component.has(Callbacks::Animation)) animations_.add(component);
  if (!component.started_ && component.has(Callbacks::Start)) starting_.emplace_back(component);
  if (component.has(Callbacks::Enabled)) guard(component, "onEnabled", [&] { component.onEnabled(); });
}

void Objects::stopRunning(Component& component) {
  component.running_ = false;
  if (component.has(Callbacks::FixedStep)) fixedSteps_.remove(component);
  if (component.has(Callbacks::Frame)) frames_.remove(component);
  if (component.has(Callbacks::Late)) lates_.remove(component);
  if (component.has(Callbacks::Animation)) animations_.remove(component);
  if (component.has(Callbacks::Disabled)) guard(component, "onDisabled", [&] { component.onDisabled(); });
}

// --- The callbacks of a frame.

void Objects::runStarts() {
  // onStart() may switch on further components, which are appended to starting_ and started in the
  // same loop. The append may move the elements, so the loop goes by index and copies each handle.
  for (size_t i = 0; i < starting_.size(); ++i) {
    const Ref<Component> component = starting_[i];
    // An entry whose component no longer runs is dropped with started_ still false, so that the
    // next switching on queues it again. If it was queued twice, the exchange lets only the first
    // entry call onStart().
    if (!component || !component->running_ || std::exchange(component->started_, true)) continue;
    guard(*component, "onStart", [&] { component->onStart(); });
  }
  starting_.clear();
}

void Objects::runFixedStep() {
  runStarts();
  fixedSteps_.run("onFixedStep", [](Component& component) { component.onFixedStep(); });
}

void Objects::runFrame() {
  runStarts();
  frames_.run("onFrame", [](Component& component) { component.onFrame(); });
}

void Objects::runAnimation() {
  runStarts();
  animations_.run("onAnimation", [](Component& component) { component.onAnimation(); });
}

void Objects::runLate() {
  runStarts();
  lates_.run("onLate", [](Component& component) { component.onLate(); });
}

void Objects::notifyFocus(bool focused) {
  // The listeners are collected first, because onFocus() may change the tree. Handles of those
  // destroyed by an earlier callback convert to false and are skipped.
  std::vector<Ref<Component>> listening;
  for (const Object* root : roots_)
    for (const Ref<Component>& component : root->componentsBelow<Component>(Search::Active))
      if (component->running() && component->has(Callbacks::Focus)) listening.push_back(component);
  for (const Ref<Component>& component : listening)
    if (component) guard(*component, "onFocus", [&] { component->onFocus(focused); });
}

// --- Destruction.

void Objects::markEnding(Component& component) {
  component.Referable::markEnding();
  // running_ stays set, so end() still knows that onDisabled() is due. The remove() calls of
  // stopRunning() then find no place and change nothing.
  for (ComponentUpdateList* list : {&fixedSteps_, &frames_, &lates_, &animations_}) list->forget(component);
  if (component.hasRoutines_) World::current().routines().stop(component);
}

void Objects::markEnding(Object& object) {
  object.Referable::markEnding();
  for (Component* component : object.components_) markEnding(*component);
  for (Object* child : object.children_) markEnding(*child);
}

// Removes an object or component from the lists over which other code iterates. An object still knows its parent.
void Objects::detach(Referable& target) {
  if (auto* object = dynamic_cast<Object*>(&target)) {
    countChange(*object);
    // Only the top leaves its list. Its descendants stay in their parents' lists, where end() and
    // freeTree() find them.
    takeOut(object->siblings(), object);
    markEnding(*object);
  } else {
    auto& component = static_cast<Component&>(target);
    countChange(*component.object_);
    auto& components = component.object_->components_;
    components.erase(std::find(components.begin(), components.end(), &component));
    if (partOf<ComputedTransformProvider>(component, *component.class_))
      component.object_->transform.provider_ = nullptr;
    markEnding(component);
  }
}

void Objects::destroy(Referable& target) {
  checkMainThread();
  if (target.isEnding()) return;
  detach(target);
  ending_.push_back(&target);
}

void Objects::destroyNow(Referable& target) {
  checkMainThread();
  if (target.isEnding()) {
    // The target is already being destroyed. If it was itself passed to destroy(), its callbacks may still wait for the
    // end of the frame. Then they run now.
    if (std::erase(ending_, &target) == 0) return;
  } else {
    detach(target);
  }
  end(target);
}

void Objects::end(Referable& target) {
  if (auto* object = dynamic_cast<Object*>(&target)) {
    // The callbacks come in rounds over the whole tree: first onDisabled(), then onDestroyed(),
    // and only then are the handles emptied. So no component gets onDestroyed() while another of
    // the tree is still running.
    std::vector<Object*> all;
    object->walk([&](const Object& each) { return all.push_back(const_cast<Object*>(&each)), true; });
    for (Object* each : all) {
      each->activeInTree_ = false;
      for (size_t i = 0; i < each->components_.size(); ++i)
        if (each->components_[i]->running_) stopRunning(*each->components_[i]);
    }
    for (Object* each : all)
      for (size_t i = 0; i < each->components_.size(); ++i) notifyDestroyed(*each->components_[i]);
    for (Object* each : all) {
      for (Component* component : each->components_) component->emptyHandles();
      each->emptyHandles();
    }
    ended_.push_back(object);
  } else {
    auto& component = static_cast<Component&>(target);
    if (component.running_) stopRunning(component);
    notifyDestroyed(component);
    component.emptyHandles();
    ended_.push_back(&component);
  }
}

void Objects::notifyDestroyed(Component& component) {
  // A component whose object was never active had no onCreated(), so it gets no onDestroyed()
  // either.
  if (component.created_ && component.has(Callbacks::Destroyed))
    guard(component, "onDestroyed", [&] { component.onDestroyed(); });
  component.created_ = false;
}

void Objects::endDestroyed() {
  // Callbacks may destroy more targets, which are appended and ended in the same pass. The entry
  // becomes null first, so destroyNow() can't end this target a second time, and it can erase only
  // entries that are still ahead, which keeps i correct.
  for (size_t i = 0; i < ending_.size(); ++i)
    if (Referable* target = std::exchange(ending_[i], nullptr)) end(*target);
  ending_.clear();
  // Whatever was destroyed on its own has left its parent's list in detach(), so freeTree() of the
  // parent doesn't reach it a second time.
  for (Referable* each : std::exchange(ended_, {})) {
    if (auto* object = dynamic_cast<Object*>(each))
      freeTree(*object);
    else
      delete each;
  }
}

void Objects::freeTree(Object& object) {
  for (Object* child : object.children_) freeTree(*child);
  for (Component* component : object.components_) delete component;
  delete &object;
}

void Objects::freePrototype(Object& root) { freeTree(root); }

void Objects::endScene() {
  // Iterates over a copy, because destroyNow() changes roots_. A root that a callback destroyed
  // meanwhile is still in memory and is recognized by isEnding().
  for (Object* root : std::vector<Object*>(roots_))
    if (!root->persistent_ && !root->isEnding()) destroyNow(*root);
}

void Objects::endAll() {
  endScene();
  // Persistent roots go as well. The check against the current list skips those that an earlier
  // callback destroyed or moved below another object.
  for (Object* root : std::vector<Object*>(roots_))
    if (std::find(roots_.begin(), roots_.end(), root) != roots_.end()) destroyNow(*root);
  endDestroyed();
}

}  // namespace Ostra
