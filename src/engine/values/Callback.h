#pragma once

#include <functional>
#include <memory>
#include <typeinfo>
#include <utility>

#include "values/Ref.h"

namespace Ostra {

// Base of classes, other than components and objects, whose methods are used as callbacks. A callback is skipped after
// its object was destroyed.
class CallbackReceiver {
public:
  CallbackReceiver() = default;
  CallbackReceiver(const CallbackReceiver&) {}
  CallbackReceiver& operator=(const CallbackReceiver&) { return *this; }

  std::weak_ptr<const void> life() const {
    if (!life_) life_ = std::make_shared<char>();
    return life_;
  }

protected:
  ~CallbackReceiver() = default;

private:
  mutable std::shared_ptr<const void> life_;
};

// A function that can be compared. Two callbacks are equal if they call the same plain function or the same method of
// the same object, if one is a copy of the other, or if the `equals` method of their functions returns true. A callback
// that is bound to an object does nothing after the object was destroyed.
template <class... A>
class Callback {
public:
  Callback() = default;
  Callback(std::nullptr_t) {}

  template <class F>
    requires(std::is_invocable_v<const F&, A...> && !std::is_base_of_v<Callback, std::decay_t<F>>)
  Callback(F function) {
    if constexpr (std::is_pointer_v<F>)
      setTarget<FunctionPointer<F>>(function);
    else
      setTarget<FunctionObject<F>>(std::move(function));
  }

  // Binds a method of a component, an object, a CallbackReceiver or an object in a shared_ptr.
  template <class T, class Method>
    requires(std::is_invocable_v<Method, T*, A...> && std::is_member_function_pointer_v<Method>)
  Callback(T* object, Method method) {
    if constexpr (std::is_base_of_v<Referable, T>) {
      setTarget<RefMethod<T, Method>>(Ref<T>(object), method);
    } else {
      static_assert(std::is_base_of_v<CallbackReceiver, T>, "derive from CallbackReceiver, or bind to a shared_ptr");
      setTarget<WeakMethod<T, Method>>(object->life(), object, method);
    }
  }
  template <class T, class Method>
    requires(std::is_invocable_v<Method, T*, A...> && std::is_member_function_pointer_v<Method>)
  Callback(const std::shared_ptr<T>& object, Method method) {
    setTarget<WeakMethod<T, Method>>(object, object.get(), method);
  }

  explicit operator bool() const { return target_ != nullptr; }
  // Returns the class whose method is called, or the type of the function. Used in messages.
  const std::type_info& owner() const { return target_ ? target_->owner() : typeid(void); }

  template <class... B>
  void operator()(B&&... arguments) const {
    if (!target_) return;
    // Keeps the target alive: the function may assign another function to this callback.
    const std::shared_ptr<const Target> held = target_;
    call_(held.get(), std::forward<B>(arguments)...);
  }

  friend bool operator==(const Callback& a, const Callback& b) {
    if (a.target_ == b.target_) return true;
    return a.target_ && b.target_ && typeid(*a.target_) == typeid(*b.target_) && a.target_->equals(*b.target_);
  }

private:
  template <class...>
  friend class Event;

  // Calls the callback without checking whether it is set.
  template <class... B>
  void callSet(B&&... arguments) const {
    call_(target_.get(), std::forward<B>(arguments)...);
  }

  struct Target {
    virtual ~Target() = default;
    virtual const std::type_info& owner() const = 0;
    virtual bool equals(const Target&) const { return false; }
  };

  template <class F>
  struct FunctionPointer final : Target {
    explicit FunctionPointer(F f) : function(f) {}
    const std::type_info& owner() const override { return typeid(F); }
    void call(A... arguments) const { function(std::forward<A>(arguments)...); }
    bool equals(const Target& other) const override {
      return function == static_cast<const FunctionPointer&>(other).function;
    }
    F function;
  };

  template <class F>
  struct FunctionObject final : Target {
    explicit FunctionObject(F f) : function(std::move(f)) {}
    const std::type_info& owner() const override { return typeid(F); }
    void call(A... arguments) const { function(std::forward<A>(arguments)...); }
    bool equals(const Target& other) const override {
      if constexpr (requires(const F& f) { f.equals(f); })
        return function.equals(static_cast<const FunctionObject&>(other).function);
      else
        return false;
    }
    F function;
  };

  template <class T, class Method>
  struct RefMethod final : Target {
    RefMethod(Ref<T> o, Method m) : object(o), method(m) {}
    const std::type_info& owner() const override { return typeid(T); }
    void call(A... arguments) const {
      if (T* target = object.get()) (target->*method)(std::forward<A>(arguments)...);
    }
    bool equals(const Target& other) const override {
      const auto& same = static_cast<const RefMethod&>(other);
      return object.id() == same.object.id() && method == same.method;
    }
    Ref<T> object;
    Method method;
  };

  template <class T, class Method>
  struct WeakMethod final : Target {
    WeakMethod(std::weak_ptr<const void> l, T* o, Method m) : life(std::move(l)), object(o), method(m) {}
    const std::type_info& owner() const override { return typeid(T); }
    void call(A... arguments) const {
      if (const auto held = life.lock()) (object->*method)(std::forward<A>(arguments)...);
    }
    bool equals(const Target& other) const override {
      const auto& same = static_cast<const WeakMethod&>(other);
      return object == same.object && method == same.method && !life.owner_before(same.life) &&
             !same.life.owner_before(life);
    }
    std::weak_ptr<const void> life;
    T* object;
    Method method;
  };

  template <class TargetType, class... With>
  void setTarget(With&&... with) {
    target_ = std::make_shared<TargetType>(std::forward<With>(with)...);
    call_ = [](const Target* target, A... arguments) {
      static_cast<const TargetType*>(target)->call(std::forward<A>(arguments)...);
    };
  }

  // A plain function pointer instead of a virtual method of the target: saves an indirection per call.
  void (*call_)(const Target* target, A... arguments) = nullptr;
  std::shared_ptr<const Target> target_;
};

}  // namespace Ostra
