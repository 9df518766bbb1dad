#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <variant>
#include <vector>

#include "values/Callback.h"
#include "values/Error.h"
#include "values/Geometry.h"
#include "values/OrderedMap.h"
#include "values/Ref.h"

namespace Ostra {

class Value;
using ValueList = std::vector<Value>;
using ValueMap = OrderedMap<std::string, Value>;

// A record, a callback or another object inside a Value. Value::as() and held() only return it as its exact type.
struct AnySharedPointer {
  std::shared_ptr<void> object;
  const std::type_info* type = nullptr;
  friend bool operator==(const AnySharedPointer& a, const AnySharedPointer& b) { return a.object == b.object; }
};

// A function that takes and returns values, for example one of a script. TypeConverter converts it to any callback.
class UntypedFunction {
public:
  virtual ~UntypedFunction() = default;
  virtual Value call(std::span<const Value> arguments) = 0;
  virtual bool equals(const UntypedFunction& other) const { return this == &other; }
};

// A value of any kind. Used by the event bus, screen parameters, calls by name, table columns and scripts. Reading it
// as a kind that it doesn't hold throws. Only shared_ptr and Callback can also be read from None: they are then null.
class Value {
public:
  // The order must be the same as that of the types in `data_`.
  enum class Kind { None, Bool, Byte, Int32, Int64, Float, Double, Text, Vector, List, Map, Handle, Object };

  Value() = default;
  Value(std::nullptr_t) {}
  Value(bool value) : data_(value) {}
  template <class T>
  Value(T*) = delete;  // deleted, because a pointer would become a bool; pass a Handle or a shared_ptr
  Value(uint8_t value) : data_(value) {}
  Value(int32_t value) : data_(value) {}
  Value(int64_t value) : data_(value) {}
  Value(float value) : data_(value) {}
  Value(double value) : data_(value) {}
  Value(const char* value) : data_(std::string(value)) {}
  Value(std::string_view value) : data_(std::string(value)) {}
  Value(std::string value) : data_(std::move(value)) {}
  template <class T>  // other classes that convert to a string_view
    requires(std::is_class_v<T> && std::is_convertible_v<const T&, std::string_view> &&
             !std::is_same_v<T, std::string> && !std::is_same_v<T, std::string_view>)
  Value(const T& value) : Value(static_cast<std::string_view>(value)) {}
  Value(vec3 value) : data_(value) {}
  Value(ValueList value) : data_(std::move(value)) {}
  Value(ValueMap value) : data_(std::move(value)) {}
  Value(Handle value) : data_(value) {}
  template <class E>
    requires std::is_enum_v<E>
  Value(E value) : data_(static_cast<int32_t>(value)) {}
  template <class T>
  Value(std::shared_ptr<T> value)
      : data_(AnySharedPointer{std::const_pointer_cast<std::remove_const_t<T>>(value), value ? &typeid(T) : nullptr}) {}
  Value(AnySharedPointer value) : data_(std::move(value)) {}
  template <class... A>
  Value(Callback<A...> value) : Value(std::make_shared<Callback<A...>>(std::move(value))) {}

  Kind kind() const { return static_cast<Kind>(data_.index()); }
  explicit operator bool() const { return kind() != Kind::None; }

  // Helpers for the result type of as(): enums, Ref, shared_ptr and Callback are returned by value, everything else by
  // reference.
  template <class T>
  struct IsRef : std::false_type {};
  template <class T>
  struct IsRef<Ref<T>> : std::true_type {
    using Target = T;
  };
  template <class T>
  struct IsShared : std::false_type {};
  template <class T>
  struct IsShared<std::shared_ptr<T>> : std::true_type {
    using Target = T;
  };
  template <class T>
  struct IsCallback : std::false_type {};
  template <class... A>
  struct IsCallback<Callback<A...>> : std::true_type {};

  template <class T>
  using Read = std::conditional_t<std::is_enum_v<T> || IsRef<T>::value || IsShared<T>::value || IsCallback<T>::value, T,
      const T&>;

  template <class T>
  bool is() const {
    return read<T>() != nullptr;
  }

  // Returns the value as the given type: value.as<int32_t>(), as<std::string>(), as<Ref<Door>>(),
  // as<std::shared_ptr<Record>>(), as<Callback<bool>>() ...
  template <class T>
  Read<T> as() const {
    if constexpr (std::is_enum_v<T>) {
      return static_cast<T>(as<int32_t>());
    } else if constexpr (IsRef<T>::value) {
      return typed<typename IsRef<T>::Target>(as<Handle>());
    } else if constexpr (IsShared<T>::value) {
      using Target = typename IsShared<T>::Target;
      if (kind() == Kind::None) return T{};
      const auto* held = std::get_if<AnySharedPointer>(&data_);
      if (!held || (held->type && *held->type != typeid(Target))) throwWrongKind(typeid(Target));
      return std::static_pointer_cast<Target>(held->object);
    } else if constexpr (IsCallback<T>::value) {
      if (kind() == Kind::None) return T{};
      return T(*as<std::shared_ptr<T>>());
    } else {
      const T* held = std::get_if<T>(&data_);
      if (!held) throwWrongKind(typeid(T));
      return *held;
    }
  }

  // Returns the object that the value holds, such as a record or a colour: value.held<Color>(). Throws if the value
  // holds no T.
  template <class T>
  const T& held() const {
    const auto* shared = std::get_if<AnySharedPointer>(&data_);
    if (!shared || !shared->object || (shared->type && *shared->type != typeid(T))) throwWrongKind(typeid(T));
    return *static_cast<const T*>(shared->object.get());
  }

  // Returns the number of a Byte, Int32 or Int64. Throws for other kinds.
  int64_t whole() const;

  // Returns the object in this value, for callers that check its type themselves. Null if the value is of another kind.
  // AnySharedPointer::object can be null, too.
  const AnySharedPointer* sharedObject() const { return std::get_if<AnySharedPointer>(&data_); }

  // Returns the value as text: numbers in decimal, bools as "true" or "false", vectors as "(1, 2, 3)", the entries of a
  // list separated by commas. None, maps, handles and objects give an empty text.
  std::string text() const;

  friend bool operator==(const Value& a, const Value& b) { return a.data_ == b.data_; }

private:
  template <class T>
  const void* read() const {
    if constexpr (std::is_enum_v<T>) {
      return std::get_if<int32_t>(&data_);
    } else if constexpr (IsRef<T>::value) {
      const Handle* held = std::get_if<Handle>(&data_);
      return held && (!held->reachable() || dynamic_cast<typename IsRef<T>::Target*>(held->reachable())) ? held
                                                                                                         : nullptr;
    } else if constexpr (IsShared<T>::value) {
      const auto* held = std::get_if<AnySharedPointer>(&data_);
      return held && held->type && *held->type == typeid(typename IsShared<T>::Target) ? held : nullptr;
    } else if constexpr (IsCallback<T>::value) {
      return read<std::shared_ptr<T>>();
    } else {
      return std::get_if<T>(&data_);
    }
  }

  template <class T>
  Ref<T> typed(Handle handle) const {
    Referable* target = handle.reachable();
    if (!target) return {};
    T* as = dynamic_cast<T*>(target);
    if (!as) throwWrongKind(typeid(T));
    return as;
  }

  [[noreturn]] void throwWrongKind(const std::type_info& wanted) const;

  std::variant<std::monostate, bool, uint8_t, int32_t, int64_t, float, double, std::string, vec3, ValueList, ValueMap,
      Handle, AnySharedPointer>
      data_;
};

std::string_view kindName(Value::Kind kind);

// Returns the number in decimal, with as few digits as are needed to read it back exactly. The decimal separator is a
// point in every locale.
std::string numberText(double value);
std::string numberText(float value);

}  // namespace Ostra
