#pragma once

#include <algorithm>
#include <map>
#include <optional>
#include <string>
#include <typeindex>
#include <vector>

#include "reflection/Type.h"

namespace Ostra {

// The target of an attribute: a class, a field or an enumerator.
struct ReflectionAttributeTarget {
  template <class E>
    requires std::is_enum_v<E>
  ReflectionAttributeTarget(E value) : type(typeid(E)), member(fmt::format_int(static_cast<int64_t>(value)).str()) {}
  ReflectionAttributeTarget(const Type& type, std::string field = {}) : type(type.info()), member(std::move(field)) {}
  auto operator<=>(const ReflectionAttributeTarget&) const = default;

  std::type_index type;
  std::string member;  // name of the field, or value of the enumerator; empty: the attribute belongs to the class
};

// Additional data about classes and enumerations that have a table of their members (see MemberTable). List it below
// that table:
//
//   const ReflectionAttributes<Label> kLabels = {{Metal::Gold, {"Gold coins"}}, {{typeOf<Coin>(), "worth"},
//   {"Worth"}}};
template <class A>
class ReflectionAttributes {
public:
  ReflectionAttributes(std::initializer_list<std::pair<ReflectionAttributeTarget, A>> entries) {
    for (const auto& [to, attribute] : entries) all()[to].push_back(attribute);
  }
  static std::map<ReflectionAttributeTarget, std::vector<A>>& all() {  // filled before main() starts
    static auto& all = *new std::map<ReflectionAttributeTarget, std::vector<A>>;
    return all;
  }
  static const A* first(const ReflectionAttributeTarget& of) {
    const auto found = all().find(of);
    return found == all().end() ? nullptr : &found->second.front();
  }
};

// Information about classes and enumerations that have a table of their members (see MemberTable). Enumerators are
// sorted by value, negative ones last.

class EnumHelper {
public:
  static std::string GetName(const Type& type, int64_t value);  // empty if no enumerator has this value
  static std::vector<EnumMember> GetMembers(const Type& type);
  enum class Case { Exact, Ignored };
  // Returns the value of an enumerator. `text` is its name, or a number. If it contains several names, separated by
  // commas, their values are combined with a bitwise OR. Throws for an unknown name.
  static int64_t Parse(const Type& type, std::string_view text, Case letters = Case::Ignored);

  template <class E>
    requires std::is_enum_v<E>
  static std::string GetName(E value) {
    return GetName(typeOf<E>(), static_cast<int64_t>(value));
  }
  template <class E>
  static std::vector<std::string> GetNames() {
    std::vector<std::string> names;
    for (const EnumMember& member : GetMembers(typeOf<E>())) names.emplace_back(member.name);
    return names;
  }
  template <class E>
  static std::vector<E> GetEnumValues() {
    std::vector<E> values;
    for (const EnumMember& member : GetMembers(typeOf<E>())) values.push_back(static_cast<E>(member.value));
    return values;
  }
  template <class E>
  static E GetEnumValues(std::string_view name) {
    return static_cast<E>(Parse(typeOf<E>(), name, Case::Exact));
  }
  template <class E>
  static E Parse(std::string_view text) {
    return static_cast<E>(Parse(typeOf<E>(), text));
  }
  template <class E>
  static std::vector<E> GetEnumValuesNoContainsValue(E value) {
    std::vector<E> values = GetEnumValues<E>();
    std::erase(values, value);
    return values;
  }
  template <class E>
  static std::vector<std::string> GetEnumNamesNoContainsValue(E value) {
    std::vector<std::string> names;
    for (const E each : GetEnumValuesNoContainsValue(value)) names.push_back(GetName(each));
    return names;
  }
  template <class A, class E>
  static const A* GetAttribute(E value) {
    return ReflectionAttributes<A>::first(value);
  }
};

// For enumerations whose enumerators are bits.
class EnumFlagsHelper {
public:
  template <class E>
  static bool HasFlag(E value, E flag) {
    return (flagToUInt(value) & flagToUInt(flag)) == flagToUInt(flag);
  }
  template <class E>
  static E AddFlag(E value, E flag) {
    return static_cast<E>(flagToUInt(value) | flagToUInt(flag));
  }
  template <class E>
  static E RemoveFlag(E value, E flag) {
    return static_cast<E>(flagToUInt(value) & ~flagToUInt(flag));
  }
  // Returns each set bit, lowest first, even if it has no name.
  template <class E>
  static std::vector<E> GetFlags(E value) {
    std::vector<E> flags;
    for (uint32_t rest = flagToUInt(value); rest != 0; rest &= rest - 1) flags.push_back(static_cast<E>(rest & -rest));
    return flags;
  }

private:
  template <class E>
  static uint32_t flagToUInt(E value) {
    if (!std::in_range<uint32_t>(static_cast<int64_t>(value)))
      throw Error("{} isn't a combination of flags", static_cast<int64_t>(value));
    return static_cast<uint32_t>(value);
  }
};

class FieldInfoHelper {
public:
  static const Member* GetFieldInfo(const Type* type, std::string_view name) {
    return type ? type->field(name) : nullptr;
  }
};

class TypeHelper {
public:
  static const Type* GetClassTypeByFullName(std::string_view name) { return Type::named(name); }
};

class AssemblyHelper {
public:
  // Returns the classes that are directly derived from `base`.
  static std::vector<const Type*> GetTypesByBaseClassType(const Type& base);

  // Creates an object of the class with this name. Null if there is no such class or it isn't derived from T.
  template <class T>
  static std::shared_ptr<T> CreateInstanceByFullName(std::string_view name) {
    const Type* type = Type::named(name);
    const std::shared_ptr<void> made = type ? type->make() : nullptr;
    void* part = made ? type->part(made.get(), typeOf<T>()) : nullptr;
    return part ? std::shared_ptr<T>(made, static_cast<T*>(part)) : nullptr;
  }

  // Returns an empty Value if there is no such field or property. A property is a method without arguments.
  static Value ReflectField(const Type& type, const void* object, std::string_view name) {
    return type.get(object, name);
  }
  static Value ReflectProperty(const Type& type, void* object, std::string_view name);
  static std::vector<Value> GetClassFieldValues(const Type& type, const void* object = nullptr);
  // Returns an entry for each value: its text, or none if the value isn't a text.
  static std::vector<std::optional<std::string>> ToArray(const std::vector<Value>& values);
  // Copies fields with the same name. Other fields don't change.
  static void CopyToValue(const Type& sourceType, const void* source, const Type& targetType, void* target);

  template <class A>
  static const A* GetAttribute(const Type& type, std::string_view field) {
    return ReflectionAttributes<A>::first({type, std::string(field)});
  }
};

// Finds the class that belongs to each value of an enumeration.
class ClassTargetEnumValueHelper {
public:
  template <class A>
  static auto GetTargetEnumClassType() {
    std::map<decltype(A::TargetEnumValue), const Type*> types;
    for (const Type* type : Type::all())
      if (const A* attribute = ReflectionAttributes<A>::first(*type))
        if (!types.emplace(attribute->TargetEnumValue, type).second)
          throw Error("{} and another class are registered for the same enumerator", type->name());
    return types;
  }
};

}  // namespace Ostra
