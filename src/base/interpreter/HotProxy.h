#pragma once

#include <array>
#include <type_traits>
#include <typeindex>

#include "interpreter/HotRoutine.h"
#include "interpreter/ScriptDomain.h"

namespace Ostra {

// The client's view of a script object: a class with a line for each member that the script defines.
//
//   class IHotScriptClanData : public HotProxy {
//   public:
//     using HotProxy::HotProxy;
//     ScriptObjectProperty<bool> IsClanLogin{this, "IsClanLogin"};
//     ScriptObjectMethod<bool()> IsHaveClan{this, "IsHaveClan"};
//     ScriptObjectEvent<> OnUpdate{this, "OnUpdate"};
//   };
//
// A method is looked up once per proxy, in the class of the script object, by name and number of arguments. If the
// class doesn't define it, a call does nothing and returns an empty value, such as 0 or false. An existing method must
// return the declared type.
class HotProxy {
public:
  explicit HotProxy(HotObject instance) : instance_(std::move(instance)) {}
  HotProxy(const HotProxy&) = delete;

  const HotObject& instance() const { return instance_; }

  // Returns the script object if `shared` is a proxy and its interface is registered with ProxyInterfaceRegistration.
  // Scripts then get their own object back.
  static HotObject scriptObjectOf(const AnySharedPointer& shared);

private:
  template <class T>
  friend struct ProxyInterfaceRegistration;
  using ProxyCast = const HotProxy* (*)(const void* object);
  static std::unordered_map<std::type_index, ProxyCast>& proxyCasts();

  HotObject instance_;
};

// Lets HotProxy::scriptObjectOf recognise proxies that implement the interface T. Declare one object of this class for
// each such interface: const ProxyInterfaceRegistration<IUICtrl> kUICtrl;
template <class T>
struct ProxyInterfaceRegistration {
  ProxyInterfaceRegistration() {
    HotProxy::proxyCasts()[typeid(T)] = [](const void* object) {
      return dynamic_cast<const HotProxy*>(static_cast<const T*>(object));
    };
  }
};

// Base of the members of a proxy. It looks up the script's method at the first use.
class ScriptObjectMember {
protected:
  ScriptObjectMember(const HotProxy* proxy, const char* name) : proxy_(proxy), name_(name) {}
  ScriptObjectMember(const ScriptObjectMember&) = delete;

  // Remembers the result of a search for a method. For accessors, the method's name begins with a `prefix`: "get_",
  // "set_", "add_" or "remove_". For other methods, `prefix` is empty.
  struct Lookup {
    HotObject method;
    bool done = false;
  };
  bool find(Lookup& lookup, const char* prefix, int arguments) const {
    if (!lookup.done) lookUp(lookup, prefix, arguments);
    return static_cast<bool>(lookup.method);
  }
  Value call(const Lookup& lookup, std::span<const Value> arguments = {}) const {
    return proxy_->instance().domain().call(lookup.method, proxy_->instance(), arguments);
  }

  template <class T>
  T converted(const Value& value) const {
    T result{};
    if constexpr (std::is_same_v<T, Routine>) {
      if (value) result = runHotRoutine(value);
      return result;
    }
    try {
      if ((std::is_arithmetic_v<T> || std::is_enum_v<T>) && !value) throw Error("the script returned no value");
      if (value) TypeConverter<T>::fromValue(value, result);
    } catch (const std::exception& fault) {
      throwWrongAnswer(fault);
    }
    return result;
  }

  const HotProxy* const proxy_;
  const char* const name_;

private:
  void lookUp(Lookup& lookup, const char* prefix, int arguments) const;
  [[noreturn]] void throwWrongAnswer(const std::exception& fault) const;
};

template <class Signature>
class ScriptObjectMethod;

template <class R, class... A>
class ScriptObjectMethod<R(A...)> : ScriptObjectMember {
public:
  // `argumentCount` is the number of arguments that the script's method must have. ScriptDomain::kAnyCount accepts any
  // number.
  ScriptObjectMethod(const HotProxy* proxy, const char* name, int argumentCount = sizeof...(A))
      : ScriptObjectMember(proxy, name), argumentCount_(argumentCount) {}

  // True if the script defines this method.
  explicit operator bool() const { return find(method_, "", argumentCount_); }

  R operator()(A... arguments) const {
    if (!find(method_, "", argumentCount_)) return R();
    const std::array<Value, sizeof...(A)> values = {TypeConverter<std::decay_t<A>>::toValue(arguments)...};
    if constexpr (std::is_void_v<R>)
      proxy_->instance().domain().callWithoutResult(method_.method, proxy_->instance(), values);
    else
      return converted<R>(call(method_, values));
  }

private:
  const int argumentCount_;
  mutable Lookup method_;
};

// A method that receives a number and may change it: the script returns the new value, or nothing to keep the number.
template <class T>
class ScriptObjectMethod<void(T&)> : ScriptObjectMember {
public:
  ScriptObjectMethod(const HotProxy* proxy, const char* name) : ScriptObjectMember(proxy, name) {}

  void operator()(T& value) const {
    if (!find(method_, "", 1)) return;
    const Value given = TypeConverter<T>::toValue(value);
    if (const Value changed = call(method_, {&given, 1})) value = converted<T>(changed);
  }

private:
  mutable Lookup method_;
};

// A property of a script object. The object has either a field NAME, or the methods get_NAME and set_NAME.
template <class T>
class ScriptObjectProperty : ScriptObjectMember {
public:
  ScriptObjectProperty(const HotProxy* proxy, const char* name) : ScriptObjectMember(proxy, name) {}

  T operator()() const {
    if (find(reader_, "get_", 0)) return converted<T>(call(reader_));
    const Value value = proxy_->instance().get(name_);
    return value ? converted<T>(value) : T();
  }
  void operator()(const T& value) const {
    const Value given = TypeConverter<T>::toValue(value);
    if (find(writer_, "set_", 1))
      call(writer_, {&given, 1});
    else
      proxy_->instance().set(name_, given);
  }

private:
  mutable Lookup reader_, writer_;
};

// An event of a script object. The object has either a field NAME with the methods `add` and `remove`, or its own
// methods add_NAME and remove_NAME.
template <class... A>
class ScriptObjectEvent : ScriptObjectMember {
public:
  ScriptObjectEvent(const HotProxy* proxy, const char* name) : ScriptObjectMember(proxy, name) {}

  void operator+=(const Callback<A...>& listener) const { change(adder_, "add_", "add", toValue(listener)); }
  void operator-=(const Callback<A...>& listener) const {
    if (proxy_->instance().domain().isOpen())  // a closed domain doesn't call listeners
      change(remover_, "remove_", "remove", toValue(listener));
  }

private:
  static Value toValue(const Callback<A...>& listener) { return TypeConverter<Callback<A...>>::toValue(listener); }
  void change(Lookup& lookup, const char* prefix, const char* method, const Value& listener) const {
    if (find(lookup, prefix, 1))
      call(lookup, {&listener, 1});
    else if (const Value event = proxy_->instance().get(name_))
      event.as<std::shared_ptr<HotObject>>()->call(method, {listener});
  }
  mutable Lookup adder_, remover_;
};

}  // namespace Ostra
