#pragma once

#include <initializer_list>
#include <limits>
#include <string>
#include <string_view>

#include "objects/Object.h"
#include "objects/Routine.h"
#include "reflection/Type.h"

namespace Ostra {

class Scope;

// The callbacks that a component class overrides, as a bit mask. The engine calls only these, and onFieldSet().
namespace Callbacks {
enum : uint32_t {
  Created = 1 << 0,
  Enabled = 1 << 1,
  Start = 1 << 2,
  FixedStep = 1 << 3,
  Frame = 1 << 4,
  Late = 1 << 5,
  Disabled = 1 << 6,
  Destroyed = 1 << 7,
  Moved = 1 << 8,
  Focus = 1 << 9,
  Animation = 1 << 10,
};
}

// Run-time information about a component class.
struct ComponentClass {
  const Type& (*type)() = nullptr;
  uint32_t callbacks = 0;
  std::ptrdiff_t offset = 0;                      // bytes from the start of a component to its base class Component
  void* whole(const Component& component) const;  // returns where the component starts in memory
  Component* (*make)() = nullptr;
  Component* (*copy)(const Component&) = nullptr;
  // A cache for partOf(). For each type T that was searched so far, it contains the offset from the Component part to
  // the T part, in bytes.
  mutable std::vector<std::ptrdiff_t> parts;
};

// A part of an object that gives it behaviour. Override the callbacks that you need as public members. An exception in
// one callback doesn't stop the other callbacks.
class Component : public Referable {
public:
  Component(const Component& other) : Referable(other), enabled_(other.enabled_) {}
  Component& operator=(const Component&) = delete;

  // Called when the component is created. If its object is inactive, called at the object's first activation.
  virtual void onCreated() {}
  virtual void onEnabled() {}  // each time the component starts running, see running()
  // Called once, before the component's first onFixedStep(), onFrame(), onAnimation() or onLate(). By then, the code
  // that created the component has set its fields.
  virtual void onStart() {}
  virtual void onFixedStep() {}
  virtual void onFrame() {}
  virtual void onAnimation() {}  // called each frame, after onFrame() of all components and after the routines
  virtual void onLate() {}       // called each frame, after onAnimation() of all components
  virtual void onDisabled() {}
  // Only called if onCreated() was called. If the whole object is destroyed, it still has all its components.
  virtual void onDestroyed() {}
  // Called when the object's world transform becomes out of date, also for prototypes. Only set a flag here.
  virtual void onMoved() {}
  virtual void onFocus(bool focused) {}  // the application gained or lost the focus
  virtual void onFieldSet() {}           // called by set(): recompute what depends on the fields

  Object& object() const { return *object_; }
  Transform& transform() const { return object_->transform; }
  template <class T>
  Found<T> component() const {
    return object_->component<T>();
  }

  bool enabled() const { return enabled_; }  // whether the component itself is enabled; its object may be inactive
  void setEnabled(bool enabled);
  bool running() const { return running_; }  // enabled, and its object is active in the tree

  // Runs the routine at once until its first wait. The routine ends with this component or with `scope`, or when the
  // object is deactivated. If the object is already inactive, logs an error and doesn't run the routine.
  RoutineHandle start(Routine routine, const Scope* scope = nullptr);
  void stopRoutines();

  // Calls a method by name after `seconds` of scaled time, then every `interval` seconds if that is above 0. The method
  // must be registered (see MemberTable). The calls continue while the object is inactive, and end with the component
  // or with `scope`.
  void callLater(std::string method, float seconds, float interval = 0, const Scope* scope = nullptr);
  void cancelCalls(std::string_view method = {});  // an empty name cancels all delayed calls

  const Type& type() const { return class_->type(); }
  Value call(std::string_view method, std::initializer_list<Value> arguments = {}) {
    return callWith(method, {arguments.begin(), arguments.size()});
  }
  Value callWith(std::string_view method, std::span<const Value> arguments);
  Value get(std::string_view field) const;               // None if there is no registered field of this name
  void set(std::string_view field, const Value& value);  // throws if the field can't be set or the value doesn't fit

  std::string path() const;  // "City/Wall/Gate (Door)", for messages

  template <class T>
  static const ComponentClass& componentClass();
  bool has(uint32_t callbacks) const { return class_->callbacks & callbacks; }

protected:
  Component() = default;

private:
  friend class Object;
  friend class Objects;
  friend class Routines;
  friend class ComponentUpdateList;
  friend class Transform;

  Object* object_ = nullptr;
  const ComponentClass* class_ = nullptr;
  bool enabled_ = true;
  bool created_ = false, started_ = false, running_ = false;
  bool hasRoutines_ = false;
  static constexpr uint32_t kNoPlace = std::numeric_limits<uint32_t>::max();
  // The component's index in the callback lists of onFixedStep(), onFrame(), onLate() and onAnimation().
  uint32_t places_[4] = {kNoPlace, kNoPlace, kNoPlace, kNoPlace};
};

namespace detail {

// same(a, b) only compiles if both method pointers have the same type. declaredCallbacks() uses it to find overrides: a
// pointer to an override has another type than a pointer to the method of Component.
template <class Method>
void same(Method, Method);

template <class T>
constexpr uint32_t declaredCallbacks() {
  using C = Component;
  // A callback counts as overridden if its type differs from that in Component, or if it isn't public and therefore
  // can't be named here.
  return (requires { same(&T::onCreated, &C::onCreated); } ? 0 : Callbacks::Created) |
         (requires { same(&T::onEnabled, &C::onEnabled); } ? 0 : Callbacks::Enabled) |
         (requires { same(&T::onStart, &C::onStart); } ? 0 : Callbacks::Start) |
         (requires { same(&T::onFixedStep, &C::onFixedStep); } ? 0 : Callbacks::FixedStep) |
         (requires { same(&T::onFrame, &C::onFrame); } ? 0 : Callbacks::Frame) |
         (requires { same(&T::onLate, &C::onLate); } ? 0 : Callbacks::Late) |
         (requires { same(&T::onDisabled, &C::onDisabled); } ? 0 : Callbacks::Disabled) |
         (requires { same(&T::onDestroyed, &C::onDestroyed); } ? 0 : Callbacks::Destroyed) |
         (requires { same(&T::onMoved, &C::onMoved); } ? 0 : Callbacks::Moved) |
         (requires { same(&T::onFocus, &C::onFocus); } ? 0 : Callbacks::Focus) |
         (requires { same(&T::onAnimation, &C::onAnimation); } ? 0 : Callbacks::Animation);
}

size_t nextPartNumber();
// Returns the index of T in ComponentClass::parts.
template <class T>
size_t partNumber() {
  static const size_t number = nextPartNumber();
  return number;
}

}  // namespace detail

inline void* ComponentClass::whole(const Component& component) const {
  return reinterpret_cast<char*>(const_cast<Component*>(&component)) - offset;
}

template <class T>
const ComponentClass& Component::componentClass() {
  static const ComponentClass known = [] {
    ComponentClass made;
    made.type = &typeOf<T>;
    T* const anywhere = reinterpret_cast<T*>(uintptr_t{4096});
    made.offset = reinterpret_cast<char*>(static_cast<Component*>(anywhere)) - reinterpret_cast<char*>(anywhere);
    made.callbacks = detail::declaredCallbacks<T>();
    if constexpr (std::is_default_constructible_v<T>) made.make = [] { return static_cast<Component*>(new T); };
    if constexpr (std::is_copy_constructible_v<T>) {
      made.copy = [](const Component& from) -> Component* { return new T(static_cast<const T&>(from)); };
    } else if constexpr (std::is_default_constructible_v<T>) {
      // If the class can't be copied, e.g. because it holds a subscription, creates a new component and copies only the
      // registered fields (see MemberTable).
      made.copy = [](const Component& from) -> Component* {
        T* copy = new T;
        copy->enabled_ = from.enabled_;
        typeOf<T>().assignFields(copy, &static_cast<const T&>(from));
        return copy;
      };
    }
    return made;
  }();
  return known;
}

namespace detail {

constexpr std::ptrdiff_t kUnknownPart = std::numeric_limits<std::ptrdiff_t>::max(), kNoPart = kUnknownPart - 1;

// Finds the T in a component with dynamic_cast and remembers its offset, so this runs once per component class and T.
// Separate from partOf(), so that partOf() is short enough to be inlined.
template <class T>
[[gnu::noinline]] std::ptrdiff_t findPart(Component& component, const ComponentClass& known) {
  const size_t number = partNumber<T>();
  if (number >= known.parts.size()) known.parts.resize(number + 1, kUnknownPart);
  T* const part = dynamic_cast<T*>(&component);
  return known.parts[number] = part ? reinterpret_cast<char*>(part) - reinterpret_cast<char*>(&component) : kNoPart;
}

}  // namespace detail

// Returns the part of the component that is a T: the component itself, a base or an interface. Null if it isn't a T.
template <class T>
T* partOf(Component& component, const ComponentClass& known) {
  const size_t number = detail::partNumber<T>();
  std::ptrdiff_t offset = number < known.parts.size() ? known.parts[number] : detail::kUnknownPart;
  if (offset == detail::kUnknownPart) offset = detail::findPart<T>(component, known);
  return offset == detail::kNoPart ? nullptr : reinterpret_cast<T*>(reinterpret_cast<char*>(&component) + offset);
}

}  // namespace Ostra

#include "objects/ObjectSearch.h"
