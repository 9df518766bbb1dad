#pragma once

// How each kind of type is read, written, converted and searched for handles. Included by Type.h.

#include <algorithm>
#include <array>
#include <bit>
#include <charconv>
#include <chrono>
#include <cmath>
#include <functional>
#include <map>
#include <optional>
#include <ranges>
#include <set>
#include <tuple>

#include "reflection/Type.h"

namespace Ostra {

class Asset;
std::shared_ptr<Asset> loadAsset(const std::type_info& kind, const std::string& path);

// Some types delete only the copy constructor or only the copy assignment, so this checks both.
template <class T>
constexpr bool kIsCopyable = std::is_copy_constructible_v<T> && std::is_copy_assignable_v<T>;

struct TypeRegistration {
  static void add(Type& type, std::vector<Member> members);
  static void addEnum(Type& type, std::vector<EnumMember> members);
  static void setBase(Type& type, Member::TypeGetter base, std::ptrdiff_t offset);
  static bool registerType(const Type& type);  // so that Type::of() finds the type
  // Lets scripts find a class under a second name.
  static bool addName(std::string_view name, const Type& type);
};

template <class T>
inline const bool kRegistered = TypeRegistration::registerType(typeOf<T>());

// How values of type T are read, written and converted. This default is for classes with a MemberTable: their fields
// are read from JSON by name, and unknown names are skipped.
template <class T>
struct TypeConverter {
  static_assert(std::is_class_v<T>, "TypeConverter has no specialisation for this type, or its header isn't included");
  static constexpr bool kIsClass = true;

  static void read(const Json& from, T& to, ReadContext& reading) {
    if (const JsonObject* object = from.if_object())
      typeOf<T>().readFields(*object, &to, reading);
    else if (!from.is_null())
      reading.fault("the value must be a JSON object");
  }
  static Json write(const T& from) {
    const Type& type = typeOf<T>();
    JsonObject object;
    for (const Member* field : type.fields())
      if (!field->classWide) object[field->name] = field->type().write(type.find(&from, *field));
    return object;
  }
  static Value toValue(const T& from) {
    if constexpr (requires { typename T::Listener; })
      // Registers the type of the event, so that functions that get it as a Value can call it.
      static_cast<void>(&kRegistered<T>);
    if constexpr (std::is_copy_constructible_v<T> && !std::is_abstract_v<T>)
      return std::make_shared<T>(from);
    else
      throw Error("{} can't be converted to a Value, because the class can't be copied", typeOf<T>().name());
  }
  static void fromValue(const Value& from, T& to) {
    if (!from.sharedObject()) return typeOf<T>().setFields(from, &to);
    if constexpr (kIsCopyable<T>)
      to = from.held<T>();
    else
      throw Error("{} can't be assigned, because the class can't be copied", typeOf<T>().name());
  }
  static bool equal(const T& a, const T& b) { return typeOf<T>().equalFields(&a, &b); }
  static void visit(T& value, Type::VisitHandle visit, void* context) {
    typeOf<T>().visitFields(&value, visit, context);
  }
  static bool holdsHandles() { return typeOf<T>().anyFieldHoldsHandles(); }
};

struct ConverterWithoutHandles {
  template <class T>
  static bool equal(const T& a, const T& b) {
    return a == b;
  }
  template <class T>
  static void visit(T&, Type::VisitHandle, void*) {}
  static bool holdsHandles() { return false; }
};

// Returns the object in the value, converted to its base class `wanted`. Null if `wanted` is the object's own class or
// isn't a registered base of it.
void* partOf(const Value& value, const Type& wanted);

std::optional<double> jsonNumber(const Json& json);
std::optional<double> valueNumber(const Value& value);  // converts a number of any kind; none for other values

// Returns whether the number is an integer in the range of T. Scripts may pass whole numbers as doubles.
template <class T>
bool isWholeWithin(double number) {
  return std::abs(number) < 0x1p63 && std::trunc(number) == number && std::in_range<T>(static_cast<int64_t>(number));
}

template <class T>
  requires std::is_arithmetic_v<T>
struct TypeConverter<T> : ConverterWithoutHandles {
  static void read(const Json& from, T& to, ReadContext& reading) {
    if constexpr (std::is_same_v<T, bool>) {
      if (const bool* value = from.if_bool()) return void(to = *value);
    } else if constexpr (std::is_integral_v<T>) {
      if (const int64_t* value = from.if_int64(); value && std::in_range<T>(*value))
        return void(to = static_cast<T>(*value));
      if (const uint64_t* value = from.if_uint64(); value && std::in_range<T>(*value))
        return void(to = static_cast<T>(*value));
    } else if (const auto value = jsonNumber(from)) {
      return void(to = static_cast<T>(*value));
    }
    reading.fault(std::is_same_v<T, bool>
                      ? "the value must be true or false"
                      : fmt::format("the value must be a number that fits {}", readableTypeName(typeid(T))));
  }
  static Json write(T from) {
    if constexpr (std::is_same_v<T, float>)
      return std::isfinite(from) ? std::stod(numberText(from)) : from;  // writes 0.1, not 0.10000000149011612
    else
      return from;
  }
  static Value toValue(T from) {
    if constexpr (requires { Value(from).template as<T>(); })
      return from;
    else
      return static_cast<int64_t>(from);
  }
  static void fromValue(const Value& from, T& to) {
    if constexpr (std::is_same_v<T, bool>) {
      to = from.as<bool>();
    } else {
      if constexpr (std::is_same_v<T, int32_t> || std::is_same_v<T, int64_t> || std::is_floating_point_v<T>)
        if (from.is<T>()) return void(to = from.as<T>());
      if constexpr (std::is_integral_v<T>)
        if (from.is<int64_t>() && std::in_range<T>(from.as<int64_t>()))
          return void(to = static_cast<T>(from.as<int64_t>()));
      const auto number = valueNumber(from);
      bool fits = number.has_value();
      if constexpr (std::is_integral_v<T>) fits = fits && isWholeWithin<T>(*number);
      if (!fits)
        throw Error("The value '{}' ({}) doesn't fit the type {}", from.text(), kindName(from.kind()),
            readableTypeName(typeid(T)));
      to = static_cast<T>(*number);
    }
  }
};

template <class T>
  requires std::is_enum_v<T>
struct TypeConverter<T> : ConverterWithoutHandles {
  static void read(const Json& from, T& to, ReadContext& reading) {
    if (const int64_t* number = from.if_int64()) return void(to = static_cast<T>(*number));
    if (const auto* name = from.if_string())
      for (const EnumMember& member : typeOf<T>().enumMembers())
        if (member.name == std::string_view(*name)) return void(to = static_cast<T>(member.value));
    const auto names = typeOf<T>().enumMembers() | std::views::transform(&EnumMember::name);
    reading.fault(fmt::format("the value must be one of {}", fmt::join(names, ", ")));
  }
  static Json write(T from) { return static_cast<int64_t>(from); }
  static Value toValue(T from) { return from; }
  static void fromValue(const Value& from, T& to) { to = from.as<T>(); }
};

template <>
struct TypeConverter<std::string> : ConverterWithoutHandles {
  static void read(const Json& from, std::string& to, ReadContext& reading) {
    if (const auto* text = from.if_string())
      to = *text;
    else if (!from.is_null())
      reading.fault("the value must be a text");
  }
  static Json write(const std::string& from) { return Json(from); }
  static Value toValue(const std::string& from) { return from; }
  static void fromValue(const Value& from, std::string& to) { to = from.as<std::string>(); }
};

// Texts that belong to other objects, such as constants. They can be written and converted to a Value, but not set.
template <class T>
  requires(std::is_same_v<T, const char*> || std::is_same_v<T, std::string_view>)
struct TypeConverter<T> : ConverterWithoutHandles {
  static void read(const Json&, T&, ReadContext& reading) {
    reading.fault("a text of this type can't be read from JSON");
  }
  static Json write(T from) { return Json(std::string_view(from)); }
  static Value toValue(T from) { return std::string_view(from); }
  static void fromValue(const Value&, T&) { throw Error("Fields of type const char* or string_view are read-only"); }
};

// Vectors, colours and rectangles are written as lists of floats.
template <class T>
  requires(std::is_same_v<T, vec2> || std::is_same_v<T, vec3> || std::is_same_v<T, vec4> || std::is_same_v<T, Color> ||
           std::is_same_v<T, Rect>)
struct TypeConverter<T> : ConverterWithoutHandles {
  static constexpr size_t kCount = sizeof(T) / sizeof(float);
  using Row = std::array<float, kCount>;

  static void read(const Json& from, T& to, ReadContext& reading) {
    const JsonArray* row = from.if_array();
    if (!row || row->size() > kCount ||
        row->size() + (std::is_same_v<T, Color> ? 1 : 0) < kCount)  // alpha may be missing
      return reading.fault(fmt::format("the value must be a list of {} numbers", kCount));
    Row numbers = std::bit_cast<Row>(to);
    for (size_t i = 0; i < row->size(); ++i) TypeConverter<float>::read((*row)[i], numbers[i], reading);
    to = std::bit_cast<T>(numbers);
  }
  static Json write(const T& from) {
    JsonArray row;
    for (const float number : std::bit_cast<Row>(from)) row.push_back(TypeConverter<float>::write(number));
    return row;
  }
  static Value toValue(const T& from) {
    if constexpr (std::is_same_v<T, vec3>)
      return from;
    else
      return std::make_shared<T>(from);
  }
  static void fromValue(const Value& from, T& to) {
    if constexpr (std::is_same_v<T, vec3>)
      to = from.as<vec3>();
    else
      to = from.held<T>();
  }
};

// A Color32 is read and written like a Color. In memory it has only 8 bits per channel.
template <>
struct TypeConverter<Color32> : ConverterWithoutHandles {
  static void read(const Json& from, Color32& to, ReadContext& reading) {
    Color color = to;
    TypeConverter<Color>::read(from, color, reading);
    to = color;
  }
  static Json write(const Color32& from) { return TypeConverter<Color>::write(from); }
  static Value toValue(const Color32& from) { return TypeConverter<Color>::toValue(from); }
  static void fromValue(const Value& from, Color32& to) { to = from.held<Color>(); }
};

// A time is written as milliseconds since 1970. When it is read, it is clamped to the years 1 to 9999.
template <class Precision>
struct TypeConverter<std::chrono::sys_time<Precision>> : ConverterWithoutHandles {
  using Instant = std::chrono::sys_time<Precision>;
  static Instant at(int64_t milliseconds) {
    constexpr int64_t kFirst = -62'135'596'800'000, kLast = 253'402'300'799'999;
    return Instant(std::chrono::milliseconds(std::clamp(milliseconds, kFirst, kLast)));
  }
  static Value toValue(const Instant& from) {
    return std::chrono::duration_cast<std::chrono::milliseconds>(from.time_since_epoch()).count();
  }
  static void fromValue(const Value& from, Instant& to) {
    int64_t milliseconds = 0;
    TypeConverter<int64_t>::fromValue(from, milliseconds);
    to = at(milliseconds);
  }
  static Json write(const Instant& from) { return toValue(from).template as<int64_t>(); }
  static void read(const Json& from, Instant& to, ReadContext& reading) {
    int64_t milliseconds = toValue(to).template as<int64_t>();
    TypeConverter<int64_t>::read(from, milliseconds, reading);
    to = at(milliseconds);
  }
};

// A duration is written as seconds. When it is read, it is clamped to about 10,000 years.
template <class Rep, class Period>
struct TypeConverter<std::chrono::duration<Rep, Period>> : ConverterWithoutHandles {
  using Duration = std::chrono::duration<Rep, Period>;
  using Seconds = std::chrono::duration<double>;
  static Duration of(double seconds) {
    constexpr double kMost = 3.2e11;
    return std::chrono::duration_cast<Duration>(Seconds(std::isnan(seconds) ? 0 : std::clamp(seconds, -kMost, kMost)));
  }
  static Value toValue(const Duration& from) { return Seconds(from).count(); }
  static void fromValue(const Value& from, Duration& to) {
    double seconds = 0;
    TypeConverter<double>::fromValue(from, seconds);
    to = of(seconds);
  }
  static Json write(const Duration& from) { return Seconds(from).count(); }
  static void read(const Json& from, Duration& to, ReadContext& reading) {
    double seconds = Seconds(to).count();
    TypeConverter<double>::read(from, seconds, reading);
    to = of(seconds);
  }
};

template <>
struct TypeConverter<Json> : ConverterWithoutHandles {
  static void read(const Json& from, Json& to, ReadContext&) { to = from; }
  static Json write(const Json& from) { return from; }
  static Value toValue(const Json& from) { return std::make_shared<Json>(from); }
  static void fromValue(const Value& from, Json& to);  // also accepts plain values: lists, maps, numbers, texts
};

template <>
struct TypeConverter<Value> : ConverterWithoutHandles {
  static void read(const Json& from, Value& to, ReadContext& reading);
  static Json write(const Value& from);
  static Value toValue(const Value& from) { return from; }
  static void fromValue(const Value& from, Value& to) { to = from; }
};

template <class T>
struct TypeConverter<std::vector<T>> {
  static constexpr bool kIsContainer = true;

  static void read(const Json& from, std::vector<T>& to, ReadContext& reading) {
    if (from.is_null()) return;
    const JsonArray* row = from.if_array();
    if (!row) return reading.fault("the value must be a list");
    to.clear();
    // Resized only once: references inside the entries are set later through their addresses, so entries must not move.
    to.resize(row->size());
    for (size_t i = 0; i < row->size(); ++i) {
      const std::string index = fmt::format_int(i).str();
      const ReadContext::KeyScope step(reading, index);
      if constexpr (std::is_same_v<T, bool>) {
        bool value = false;
        TypeConverter<bool>::read((*row)[i], value, reading);
        to[i] = value;
      } else {
        TypeConverter<T>::read((*row)[i], to[i], reading);
      }
    }
  }
  static Json write(const std::vector<T>& from) {
    JsonArray row;
    row.reserve(from.size());
    for (const auto& entry : from) row.push_back(TypeConverter<T>::write(entry));
    return row;
  }
  static Value toValue(const std::vector<T>& from) {
    ValueList list;
    for (const auto& entry : from) list.push_back(TypeConverter<T>::toValue(entry));
    return list;
  }
  static void fromValue(const Value& from, std::vector<T>& to) {
    std::vector<T> entries;
    // An empty table in Lua can be a list or a map.
    if (from.is<ValueMap>() && from.as<ValueMap>().empty()) return to.clear();
    for (const Value& value : from.as<ValueList>()) {
      T entry{};
      TypeConverter<T>::fromValue(value, entry);
      entries.push_back(std::move(entry));
    }
    to = std::move(entries);
  }
  static bool equal(const std::vector<T>& a, const std::vector<T>& b) {
    return std::equal(
        a.begin(), a.end(), b.begin(), b.end(), [](const T& x, const T& y) { return TypeConverter<T>::equal(x, y); });
  }
  static void visit(std::vector<T>& value, Type::VisitHandle visit, void* context) {
    if constexpr (!std::is_same_v<T, bool>)
      for (T& entry : value) TypeConverter<T>::visit(entry, visit, context);
  }
  static bool holdsHandles() { return TypeConverter<T>::holdsHandles(); }
};

// Sets are read and written as lists.
template <class T>
struct TypeConverter<std::set<T>> : ConverterWithoutHandles {
  static constexpr bool kIsContainer = true;
  using List = std::vector<T>;

  static void read(const Json& from, std::set<T>& to, ReadContext& reading) {
    List list(to.begin(), to.end());
    TypeConverter<List>::read(from, list, reading);
    to = {list.begin(), list.end()};
  }
  static Json write(const std::set<T>& from) { return TypeConverter<List>::write({from.begin(), from.end()}); }
  static Value toValue(const std::set<T>& from) { return TypeConverter<List>::toValue({from.begin(), from.end()}); }
  static void fromValue(const Value& from, std::set<T>& to) {
    List list;
    TypeConverter<List>::fromValue(from, list);
    to = {list.begin(), list.end()};
  }
};

// A span can be a result or a parameter of a method. As a field it is read-only.
template <class T>
struct TypeConverter<std::span<const T>> : ConverterWithoutHandles {
  static constexpr bool kIsContainer = true;
  using Span = std::span<const T>;

  static void read(const Json&, Span&, ReadContext& reading) {
    reading.fault("a list of this type can't be read from JSON");
  }
  static Json write(const Span& from) { return TypeConverter<std::vector<T>>::write({from.begin(), from.end()}); }
  static Value toValue(const Span& from) { return TypeConverter<std::vector<T>>::toValue({from.begin(), from.end()}); }
  static void fromValue(const Value&, Span&) { throw Error("Fields of type span are read-only"); }
  static bool equal(const Span& a, const Span& b) { return a.data() == b.data() && a.size() == b.size(); }
};

template <class T, size_t N>
struct TypeConverter<std::array<T, N>> {
  static constexpr bool kIsContainer = true;

  static void read(const Json& from, std::array<T, N>& to, ReadContext& reading) {
    const JsonArray* row = from.if_array();
    if (!row || row->size() > N) return reading.fault(fmt::format("the value must be a list of at most {} entries", N));
    for (size_t i = 0; i < row->size(); ++i) TypeConverter<T>::read((*row)[i], to[i], reading);
  }
  static Json write(const std::array<T, N>& from) {
    return TypeConverter<std::vector<T>>::write({from.begin(), from.end()});
  }
  static Value toValue(const std::array<T, N>& from) {
    return TypeConverter<std::vector<T>>::toValue({from.begin(), from.end()});
  }
  static void fromValue(const Value& from, std::array<T, N>& to) {
    const ValueList& list = from.as<ValueList>();
    if (list.size() != N) throw Error("The script's list needs {} entries, but has {}", N, list.size());
    for (size_t i = 0; i < N; ++i) TypeConverter<T>::fromValue(list[i], to[i]);
  }
  static bool equal(const std::array<T, N>& a, const std::array<T, N>& b) {
    return std::equal(
        a.begin(), a.end(), b.begin(), [](const T& x, const T& y) { return TypeConverter<T>::equal(x, y); });
  }
  static void visit(std::array<T, N>& value, Type::VisitHandle visit, void* context) {
    for (T& entry : value) TypeConverter<T>::visit(entry, visit, context);
  }
  static bool holdsHandles() { return TypeConverter<T>::holdsHandles(); }
};

// In JSON and in a Value, the keys are texts. Integers and enumerators are written as their numbers.
template <class Map, class Key, class T>
struct DictionaryConverter {
  static constexpr bool kIsContainer = true;

  static std::optional<Key> keyOf(std::string_view text) {
    if constexpr (std::is_integral_v<Key> || std::is_enum_v<Key>) {
      int64_t key = 0;
      const auto parsed = std::from_chars(text.data(), text.data() + text.size(), key);
      if (parsed.ec != std::errc() || parsed.ptr != text.data() + text.size()) return std::nullopt;
      if constexpr (std::is_integral_v<Key>)
        if (!std::in_range<Key>(key)) return std::nullopt;
      return static_cast<Key>(key);
    } else {
      return Key(text);
    }
  }

  static std::string textOf(const Key& key) {
    if constexpr (std::is_integral_v<Key> || std::is_enum_v<Key>)
      return fmt::format_int(static_cast<int64_t>(key)).str();
    else
      return std::string(key);
  }

  static void read(const Json& from, Map& to, ReadContext& reading) {
    if (from.is_null()) return;
    const JsonObject* object = from.if_object();
    if (!object) return reading.fault("the value must be a JSON object");
    to.clear();
    if constexpr (requires { to.reserve(1); }) to.reserve(object->size());
    for (const auto& entry : *object) {
      const ReadContext::KeyScope step(reading, entry.key());
      const auto key = keyOf(entry.key());
      if (!key)
        reading.fault("the key must be a number");
      else if (to.contains(*key))
        reading.fault("the JSON object has this key twice");
      else
        TypeConverter<T>::read(entry.value(), to[*key], reading);
    }
  }
  static Json write(const Map& from) {
    JsonObject object;
    for (const auto& [key, entry] : from) object[textOf(key)] = TypeConverter<T>::write(entry);
    return object;
  }
  static Value toValue(const Map& from) {
    ValueMap map;
    for (const auto& [key, entry] : from) map[textOf(key)] = TypeConverter<T>::toValue(entry);
    return map;
  }
  static void fromValue(const Value& from, Map& to) {
    Map entries;
    if (from.is<ValueList>()) {  // a table in Lua that is empty or has the keys 1, 2, 3 ... can be a list or a map
      const ValueList& list = from.as<ValueList>();
      if constexpr (std::is_integral_v<Key>)
        for (size_t i = 0; i < list.size(); ++i) TypeConverter<T>::fromValue(list[i], entries[static_cast<Key>(i + 1)]);
      else if (!list.empty())
        throw Error("The script passed a list instead of a table with texts as keys");
      return void(to = std::move(entries));
    }
    if (!from.is<ValueMap>()) return void(to = from.held<Map>());
    for (const auto& [text, value] : from.as<ValueMap>()) {
      T entry{};
      TypeConverter<T>::fromValue(value, entry);
      const auto key = keyOf(text);
      if (!key) throw Error("The script's table needs numbers as keys, but has the key '{}'", text);
      entries[*key] = std::move(entry);
    }
    to = std::move(entries);
  }
  static bool equal(const Map& a, const Map& b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
        [](const auto& x, const auto& y) { return x.first == y.first && TypeConverter<T>::equal(x.second, y.second); });
  }
  static void visit(Map& value, Type::VisitHandle visit, void* context) {
    for (auto& entry : value) TypeConverter<T>::visit(entry.second, visit, context);
  }
  static bool holdsHandles() { return TypeConverter<T>::holdsHandles(); }
};
template <class Key, class T>
struct TypeConverter<OrderedMap<Key, T>> : DictionaryConverter<OrderedMap<Key, T>, Key, T> {};
template <class Key, class T>
struct TypeConverter<std::map<Key, T>> : DictionaryConverter<std::map<Key, T>, Key, T> {};

// A pair is written as a list of two entries. Scripts may leave out the second entry.
template <class A, class B>
struct TypeConverter<std::pair<A, B>> {
  static constexpr bool kIsContainer = true;
  using Pair = std::pair<A, B>;

  static void read(const Json& from, Pair& to, ReadContext& reading) {
    const JsonArray* row = from.if_array();
    if (!row || row->size() != 2) return reading.fault("the value must be a list of two entries");
    TypeConverter<A>::read((*row)[0], to.first, reading);
    TypeConverter<B>::read((*row)[1], to.second, reading);
  }
  static Json write(const Pair& from) {
    return JsonArray{TypeConverter<A>::write(from.first), TypeConverter<B>::write(from.second)};
  }
  static Value toValue(const Pair& from) {
    return ValueList{TypeConverter<A>::toValue(from.first), TypeConverter<B>::toValue(from.second)};
  }
  static void fromValue(const Value& from, Pair& to) {
    const ValueList& row = from.as<ValueList>();
    if (row.empty() || row.size() > 2)
      throw Error("The script's list needs one or two entries, but has {}", row.size());
    TypeConverter<A>::fromValue(row[0], to.first);
    if (row.size() == 2) TypeConverter<B>::fromValue(row[1], to.second);
  }
  static bool equal(const Pair& a, const Pair& b) {
    return TypeConverter<A>::equal(a.first, b.first) && TypeConverter<B>::equal(a.second, b.second);
  }
  static void visit(Pair& value, Type::VisitHandle visit, void* context) {
    TypeConverter<A>::visit(value.first, visit, context);
    TypeConverter<B>::visit(value.second, visit, context);
  }
  static bool holdsHandles() { return TypeConverter<A>::holdsHandles() || TypeConverter<B>::holdsHandles(); }
};

template <class T>
struct TypeConverter<std::optional<T>> {
  static void read(const Json& from, std::optional<T>& to, ReadContext& reading) {
    if (from.is_null()) return void(to = std::nullopt);
    TypeConverter<T>::read(from, to.emplace(), reading);
  }
  static Json write(const std::optional<T>& from) { return from ? TypeConverter<T>::write(*from) : Json(); }
  static Value toValue(const std::optional<T>& from) { return from ? TypeConverter<T>::toValue(*from) : Value(); }
  static void fromValue(const Value& from, std::optional<T>& to) {
    if (from)
      TypeConverter<T>::fromValue(from, to.emplace());
    else
      to = std::nullopt;
  }
  static bool equal(const std::optional<T>& a, const std::optional<T>& b) {
    return a.has_value() == b.has_value() && (!a || TypeConverter<T>::equal(*a, *b));
  }
  static void visit(std::optional<T>& value, Type::VisitHandle visit, void* context) {
    if (value) TypeConverter<T>::visit(*value, visit, context);
  }
  static bool holdsHandles() { return TypeConverter<T>::holdsHandles(); }
};

// A shared asset is written as its path, a shared record as its fields.
template <class T>
struct TypeConverter<std::shared_ptr<T>> : ConverterWithoutHandles {
  using Target = std::remove_const_t<T>;

  static void read(const Json& from, std::shared_ptr<T>& to, ReadContext& reading) {
    if (from.is_null()) return void(to = nullptr);
    if constexpr (std::is_base_of_v<Asset, Target>) {
      if (const auto* path = from.if_string())
        to = std::static_pointer_cast<T>(loadAsset(typeid(Target), std::string(*path)));
      else
        reading.fault("the value must be the path of an asset");
    } else {
      if constexpr (std::is_default_constructible_v<Target>) {
        auto made = std::make_shared<Target>();
        TypeConverter<Target>::read(from, *made, reading);
        to = made;
      } else {
        reading.fault(fmt::format("a {} can't be created from JSON", readableTypeName(typeid(Target))));
      }
    }
  }
  static Json write(const std::shared_ptr<T>& from) {
    if (!from) return nullptr;
    if constexpr (std::is_base_of_v<Asset, Target>)
      return Json(from->name);
    else
      return TypeConverter<Target>::write(*from);
  }
  // Whether visit() searches a record of this type for references to objects. It copies the record, so assets,
  // polymorphic classes and classes that can't be copied are left out.
  static constexpr bool kMayRefer =
      !std::is_base_of_v<Asset, Target> && !std::is_polymorphic_v<Target> && std::is_copy_constructible_v<Target>;
  // `visit` may change references in the record. So `value` gets its own copy, and other owners keep the old record.
  static void visit(std::shared_ptr<T>& value, Type::VisitHandle visit, void* context) {
    if constexpr (kMayRefer) {
      if (!value || !holdsHandles()) return;
      const auto own = std::make_shared<Target>(*value);
      TypeConverter<Target>::visit(*own, visit, context);
      value = own;
    }
  }
  static bool holdsHandles() {
    if constexpr (kMayRefer)
      return TypeConverter<Target>::holdsHandles();
    else
      return false;
  }
  // For a pointer to a list or map, the value is the list or map itself.
  static Value toValue(const std::shared_ptr<T>& from) {
    if constexpr (requires { TypeConverter<Target>::kIsContainer; })
      return from ? TypeConverter<Target>::toValue(*from) : Value();
    if constexpr (requires { typename Target::Listener; })
      // Registers the type of the event, so that scripts can add listeners to the event.
      static_cast<void>(&kRegistered<Target>);
    return from;
  }
  static void fromValue(const Value& from, std::shared_ptr<T>& to) {
    if constexpr (std::is_default_constructible_v<Target> && !std::is_base_of_v<Asset, Target>)
      if (from && !from.sharedObject()) {
        const auto made = std::make_shared<Target>();
        to = made;
        return TypeConverter<Target>::fromValue(from, *made);
      }
    if constexpr (requires { TypeConverter<Target>::kIsClass; } && !std::is_base_of_v<Asset, Target>)
      if (void* const part = partOf(from, typeOf<Target>()))
        return void(to = std::shared_ptr<T>(from.sharedObject()->object, static_cast<Target*>(part)));
    to = from.as<std::shared_ptr<T>>();
  }
};

template <class T>
struct TypeConverter<Ref<T>> {
  static void read(const Json& from, Ref<T>& to, ReadContext& reading) {
    if (from.is_null()) return void(to = nullptr);
    if (const auto* name = from.if_string())
      reading.refer(to, *name, [](const Referable& target) { return dynamic_cast<const T*>(&target) != nullptr; });
    else
      reading.fault("the value must be the id or path of an object");
  }
  static Json write(const Ref<T>&) { return nullptr; }  // not written, because a handle is only valid in its own world
  static Value toValue(const Ref<T>& from) { return Handle(from); }
  static void fromValue(const Value& from, Ref<T>& to) { to = from.as<Ref<T>>(); }
  static bool equal(const Ref<T>& a, const Ref<T>& b) { return a == b; }
  static void visit(Ref<T>& value, Type::VisitHandle visit, void* context) { visit(value, context); }
  static bool holdsHandles() { return true; }
};

// Pointers can be converted to a Value, but only null can be assigned to them. If the target is a const record, the
// Value holds a copy. Otherwise it refers to the target itself.
template <class T>
  requires std::is_class_v<T>
struct TypeConverter<T*> : ConverterWithoutHandles {
  using Target = std::remove_const_t<T>;
  static void read(const Json&, T*&, ReadContext& reading) {
    reading.fault("a pointer of this type can't be read from JSON");
  }
  static Json write(T* from) { return from ? TypeConverter<Target>::write(*from) : Json(); }
  static Value toValue(T* from) {
    if (!from) return {};
    if constexpr (std::is_base_of_v<Referable, T>)
      return Handle(Ref<Target>(const_cast<Target*>(from)));
    else if constexpr (std::is_const_v<T>)
      return TypeConverter<Target>::toValue(*from);
    else
      return std::shared_ptr<T>(std::shared_ptr<void>(), from);
  }
  static void fromValue(const Value& from, T*& to) {
    if (from) throw Error("Fields of type {}* are read-only", readableTypeName(typeid(Target)));
    to = nullptr;
  }
};

// Callback fields can be called and copied, but aren't saved.
template <class... A>
struct TypeConverter<Callback<A...>> : ConverterWithoutHandles {
  static void read(const Json&, Callback<A...>&, ReadContext& reading) {
    reading.fault("JSON can't contain a callback");
  }
  static Json write(const Callback<A...>&) { return nullptr; }
  static Value toValue(const Callback<A...>& from) {
    // Registers the type of the callback, so that scripts can call the callback.
    static_cast<void>(&kRegistered<Callback<A...>>);
    return from;
  }
  static void fromValue(const Value& from, Callback<A...>& to) {
    if (from.is<std::shared_ptr<UntypedFunction>>())
      to = UntypedFunctionCaller{from.as<std::shared_ptr<UntypedFunction>>()};
    else
      to = from.as<Callback<A...>>();
  }

private:
  struct UntypedFunctionCaller {
    void operator()(A... arguments) const {
      const std::array<Value, sizeof...(A)> values = {TypeConverter<std::decay_t<A>>::toValue(arguments)...};
      function->call(values);
    }
    bool equals(const UntypedFunctionCaller& other) const { return function->equals(*other.function); }
    std::shared_ptr<UntypedFunction> function;
  };
};

// A field or argument that is a std::function, such as a comparison or a formatter. A function of a script can be
// assigned to it.
template <class R, class... A>
struct TypeConverter<std::function<R(A...)>> : ConverterWithoutHandles {
  using Function = std::function<R(A...)>;

  static void read(const Json&, Function&, ReadContext& reading) { reading.fault("JSON can't contain a function"); }
  static Json write(const Function&) { return nullptr; }
  static Value toValue(const Function& from) { return from ? Value(std::make_shared<Function>(from)) : Value(); }
  static void fromValue(const Value& from, Function& to) {
    if (!from) return void(to = nullptr);
    if (!from.is<std::shared_ptr<UntypedFunction>>()) return void(to = from.held<Function>());
    to = [function = from.as<std::shared_ptr<UntypedFunction>>()](A... arguments) -> std::decay_t<R> {
      const std::array<Value, sizeof...(A)> values = {TypeConverter<std::decay_t<A>>::toValue(arguments)...};
      const Value said = function->call(values);
      if constexpr (!std::is_void_v<R>) {
        std::decay_t<R> answer{};
        TypeConverter<std::decay_t<R>>::fromValue(said, answer);
        return answer;
      }
    };
  }
  static bool equal(const Function& a, const Function& b) { return !a && !b; }
};

template <class T>
constexpr Type::ListFunctions kListEntries = {
    &typeOf<typename T::value_type>,
    [](const void* list) { return static_cast<const T*>(list)->size(); },
    [](void* list, size_t index) -> void* { return &(*static_cast<T*>(list))[index]; },
    [](void* list, size_t count) {
      if constexpr (requires(T& t) { t.resize(count); })
        static_cast<T*>(list)->resize(count);
      else if (count != std::tuple_size_v<T>)
        throw Error("The script's list needs {} entries, but has {}", std::tuple_size_v<T>, count);
    },
    false,
};

template <class T>
constexpr Type::ListFunctions kPointerEntries = {
    &typeOf<typename T::element_type>,
    [](const void* pointer) -> size_t { return *static_cast<const T*>(pointer) != nullptr; },
    [](void* pointer, size_t) -> void* { return static_cast<T*>(pointer)->get(); },
    [](void* pointer, size_t count) {
      *static_cast<T*>(pointer) = count ? std::make_shared<typename T::element_type>() : nullptr;
    },
    true,
};

template <class T>
constexpr const Type::ListFunctions* kEntries = nullptr;
template <class T>
  requires(!std::is_same_v<T, bool>)
constexpr const Type::ListFunctions* kEntries<std::vector<T>> = &kListEntries<std::vector<T>>;
template <class T, size_t N>
constexpr const Type::ListFunctions* kEntries<std::array<T, N>> = &kListEntries<std::array<T, N>>;
template <class T>
  requires(std::is_default_constructible_v<T> && !std::is_const_v<T> && !std::is_base_of_v<Asset, T>)
constexpr const Type::ListFunctions* kEntries<std::shared_ptr<T>> = &kPointerEntries<std::shared_ptr<T>>;

// Converts an argument from a Value and keeps the result until the call has ended.
template <class A>
struct Argument {
  using Converted =
      std::conditional_t<std::is_same_v<std::decay_t<A>, std::string_view>, std::string, std::remove_cvref_t<A>>;
  Converted converted{};
  void take(const Value& from) { TypeConverter<Converted>::fromValue(from, converted); }
  Converted& get() { return converted; }
};
// For a parameter by reference, the function gets the record, object or component itself, not a copy.
template <class T>
  requires(requires { TypeConverter<std::remove_const_t<T>>::kIsClass; })
struct Argument<T&> {
  using Target = std::remove_const_t<T>;
  std::conditional_t<std::is_base_of_v<Referable, T>, Ref<Target>, std::shared_ptr<Target>> converted;
  void take(const Value& from) {
    TypeConverter<decltype(converted)>::fromValue(from, converted);
    if (!converted) throw Error("The script passed null instead of a {}", readableTypeName(typeid(T)));
  }
  T& get() { return *converted; }
};
// A pointer parameter points to the record, object or component itself, not to a copy. If the argument is None, the
// pointer is null.
template <class T>
  requires std::is_class_v<T>
struct Argument<T*> {
  using Target = std::remove_const_t<T>;
  std::conditional_t<std::is_base_of_v<Referable, T>, Ref<Target>, std::shared_ptr<Target>> converted;
  T* pointer = nullptr;
  void take(const Value& from) {
    if (!from) return;
    TypeConverter<decltype(converted)>::fromValue(from, converted);
    pointer = converted.get();
  }
  T*& get() { return pointer; }
};
// For a parameter that is a span: keeps the list to which the span refers.
template <class T>
struct Argument<std::span<const T>> {
  std::vector<T> converted;
  std::span<const T> span;
  void take(const Value& from) {
    TypeConverter<std::vector<T>>::fromValue(from, converted);
    span = converted;
  }
  std::span<const T>& get() { return span; }
};
// Whether a Value can be converted to a parameter of type A.
template <class A>
constexpr bool kCanTake =
    std::is_default_constructible_v<std::decay_t<A>> || requires { typename Argument<A>::Target; };

// For callers that try several overloads. Before a call, point this to a flag; the flag becomes true when all arguments
// could be converted.
inline constinit thread_local bool* argumentsFit = nullptr;

// Converts the arguments from Values, calls the function with them, and returns its result as a Value.
template <class R, class... A, class Call>
Value callWithValues(const Call& call, std::span<const Value> arguments) {
  if (arguments.size() != sizeof...(A))
    throw Error("The function takes {} arguments, not {}", sizeof...(A), arguments.size());
  std::tuple<Argument<A>...> converted;
  const auto callConverted = [&](auto&... each) -> R {
    size_t next = 0;
    (each.take(arguments[next++]), ...);
    if (bool* const fit = std::exchange(argumentsFit, nullptr)) *fit = true;
    return call(each.get()...);
  };
  if constexpr (std::is_void_v<R>) {
    std::apply(callConverted, converted);
    return {};
  } else {
    return TypeConverter<std::decay_t<R>>::toValue(std::apply(callConverted, converted));
  }
}

template <class T, class... A>
void raiseWithValues(const void* what, std::span<const Value> arguments) {
  if constexpr ((kCanTake<A> && ...))
    callWithValues<void, A...>([&](auto&... each) { (*static_cast<const T*>(what))(each...); }, arguments);
  else
    throw Error("{} can't be called: a Value can't be converted to one of its parameters", readableTypeName(typeid(T)));
}

template <class T>
constexpr const Type::EventAccessFunctions* kCalling = nullptr;
template <class... A>
constexpr Type::EventAccessFunctions kCallbackCalling = {
    &raiseWithValues<Callback<A...>, A...>, nullptr, nullptr, nullptr};
template <class... A>
constexpr const Type::EventAccessFunctions* kCalling<Callback<A...>> = &kCallbackCalling<A...>;

// The functions to call an event of class T and to change its listeners. A... are the event's arguments.
template <class T, class... A>
constexpr Type::EventAccessFunctions kEventCalling = {
    &raiseWithValues<T, A...>,
    [](void* event, const Value& listener) {
      Callback<A...> callback;
      TypeConverter<Callback<A...>>::fromValue(listener, callback);
      *static_cast<T*>(event) += callback;
    },
    [](void* event, const Value& listener) {
      Callback<A...> callback;
      TypeConverter<Callback<A...>>::fromValue(listener, callback);
      *static_cast<T*>(event) -= callback;
    },
    [](void* event, const Value& listener) {
      Callback<A...> callback;
      TypeConverter<Callback<A...>>::fromValue(listener, callback);
      *static_cast<T*>(event) = callback;
    },
};

template <class... A>
class Event;
template <class... A>
constexpr const Type::EventAccessFunctions* kCalling<Event<A...>> = &kEventCalling<Event<A...>, A...>;

template <class T>
class TypeOf final : public Type {
public:
  TypeOf() : Type(typeid(T)) {
    if constexpr (requires { T::template componentClass<T>(); }) component_ = &T::template componentClass<T>();
  }
  std::shared_ptr<void> make() const override {
    if constexpr (std::is_default_constructible_v<T>) return std::make_shared<T>();
    return nullptr;
  }
  bool copies() const override { return std::is_copy_constructible_v<T>; }
  void assign(void* to, const void* from) const override {
    if constexpr (kIsCopyable<T>)
      *static_cast<T*>(to) = *static_cast<const T*>(from);
    else
      throw Error("{} can't be assigned, because the class can't be copied", name());
  }
  bool equal(const void* a, const void* b) const override {
    return TypeConverter<T>::equal(*static_cast<const T*>(a), *static_cast<const T*>(b));
  }
  void read(const Json& from, void* to, ReadContext& reading) const override {
    TypeConverter<T>::read(from, *static_cast<T*>(to), reading);
  }
  Json write(const void* from) const override { return TypeConverter<T>::write(*static_cast<const T*>(from)); }
  Value toValue(const void* from) const override { return TypeConverter<T>::toValue(*static_cast<const T*>(from)); }
  void fromValue(const Value& from, void* to) const override {
    TypeConverter<T>::fromValue(from, *static_cast<T*>(to));
  }
  void visitHandles(void* value, VisitHandle visit, void* context) const override {
    TypeConverter<T>::visit(*static_cast<T*>(value), visit, context);
  }
  bool holdsHandles() const override { return TypeConverter<T>::holdsHandles(); }
  const ListFunctions* entries() const override { return kEntries<T>; }
  const EventAccessFunctions* calling() const override { return kCalling<T>; }
};

template <class T>
Type& editableTypeOf() {
  static TypeOf<T> type;
  return type;
}

template <class T>
const Type& typeOf() {
  return editableTypeOf<T>();
}

template <class R, class... A>
constexpr const std::type_info* kMethodTypes[] = {&typeid(R), &typeid(A)...};

template <class R, class C, class... A>
Member::Member(const char* name, R (C::*m)(A...))
    : name(name), signature(kMethodTypes<R, A...>), arguments(sizeof...(A)) {
  std::memcpy(method, &m, sizeof m);
  invoke = [](void* object, const void* stored, std::span<const Value> values) {
    R (C::*typed)(A...);
    std::memcpy(&typed, stored, sizeof typed);
    return callWithValues<R, A...>(
        [&](auto&... each) -> R { return (static_cast<C*>(object)->*typed)(each...); }, values);
  };
}

template <class R, class C, class... A>
Member::Member(const char* name, R (C::*m)(A...) const) : Member(name, reinterpret_cast<R (C::*)(A...)>(m)) {}

// Whether a static function returns a reference to an object that isn't const, e.g. a service. Its callers then get the
// object itself, because a copy of a service would be useless.
template <class R>
constexpr bool kReturnsService = false;
template <class T>
constexpr bool kReturnsService<T&> = !std::is_const_v<T> && requires { TypeConverter<T>::kIsClass; };

template <class R, class... A>
Member::Member(const char* name, R (*function)(A...))
    : name(name), signature(kMethodTypes<R, A...>), arguments(sizeof...(A)), isStatic(true) {
  std::memcpy(method, &function, sizeof function);
  invoke = [](void*, const void* stored, std::span<const Value> values) {
    R (*typed)(A...);
    std::memcpy(&typed, stored, sizeof typed);
    using Service = std::remove_reference_t<R>;
    if constexpr (std::is_base_of_v<Referable, Service>)
      return callWithValues<Ref<Service>, A...>([&](auto&... each) { return Ref<Service>(&typed(each...)); }, values);
    else if constexpr (kReturnsService<R>)
      return callWithValues<std::shared_ptr<Service>, A...>(
          [&](auto&... each) { return std::shared_ptr<Service>(std::shared_ptr<void>(), &typed(each...)); }, values);
    else
      return callWithValues<R, A...>([&](auto&... each) -> R { return typed(each...); }, values);
  };
}

// A constructor as a static function, for classes without a default constructor: {"Of", &made<Offer, std::string>}.
template <class T, class... A>
std::shared_ptr<T> made(A... arguments) {
  return std::make_shared<T>(std::forward<A>(arguments)...);
}

// Selects an overload by its parameters: taking<float>(&Door::Open). If one of the overloads is a template, use a cast.
template <class... A>
struct CompileTimeOverloadSelector {
  template <class R, class C>
  constexpr auto operator()(R (C::*method)(A...)) const {
    return method;
  }
  template <class R, class C>
  constexpr auto operator()(R (C::*method)(A...) const) const {
    return method;
  }
  template <class R>
  constexpr auto operator()(R (*function)(A...)) const {
    return function;
  }
};
template <class... A>
constexpr CompileTimeOverloadSelector<A...> taking;

// Registers fields, methods, static functions, static values or enumerators under their C++ names. If the compiler
// reports an "overloaded function type" here, select the overload: taking<float>(&Door::Open).
template <auto... members>
struct Members {};

// Returns a text that the compiler generates, with the names of all members. namesIn() extracts the names. One such
// text for a whole table compiles faster than one for each member.
template <auto... members>
const char* writtenMembers() {
  return __PRETTY_FUNCTION__;
}
std::vector<std::string_view> namesIn(std::string_view writtenMembers);

template <auto... members, class Row>
void giveNames(std::vector<Row>& rows) {
  const std::vector<std::string_view> names = namesIn(writtenMembers<members...>());
  for (size_t i = 0; i < rows.size(); ++i) rows[i].name = names.at(i);
}

// An entry in the table of class T. Offsets of inherited members count from the start of T.
template <class T>
struct ClassMember : Member {
  template <class C, class M>
  ClassMember(const char* name, M C::* member) : Member(name, static_cast<M T::*>(member)) {}
  template <class M>
  ClassMember(const char* name, M* classWide) : Member(name, classWide) {}
  template <const auto* global, auto field>
  ClassMember(const char* name, ForwardedStaticField<global, field> part) : Member(name, part) {}
};

template <class T>
struct ClassMemberRows : std::vector<Member> {
  template <class M>
  ClassMemberRows(const char* name, M member) : vector{ClassMember<T>(name, member)} {}
  template <auto... members>
  ClassMemberRows(Members<members...>) : vector{ClassMember<T>("", members)...} {
    giveNames<members...>(*this);
  }
};

// Registers the members of a class by name, for templates, JSON files and scripts. The table is usually at the end of
// the class's .cpp. A member with another public name than its C++ name has its own entry:
//
//   const MemberTable<Door, Mover> kDoor = {
//       Members<&Door::angle, &Door::Open, &Door::Close>{},
//       {"OpenAtOnce", &Door::jump},
//   };
template <class T, class Base = void>
struct MemberTable {
  MemberTable(std::initializer_list<ClassMemberRows<T>> table) {
    std::vector<Member> members;
    for (const ClassMemberRows<T>& rows : table) members.insert(members.end(), rows.begin(), rows.end());
    Type& type = editableTypeOf<T>();
    TypeRegistration::add(type, std::move(members));
    if constexpr (!std::is_void_v<Base>) {
      T* const anywhere = reinterpret_cast<T*>(uintptr_t{4096});
      TypeRegistration::setBase(type, &typeOf<Base>,
          reinterpret_cast<char*>(static_cast<Base*>(anywhere)) - reinterpret_cast<char*>(anywhere));
    }
  }
  template <auto... members>
  MemberTable(Members<members...> all) : MemberTable({ClassMemberRows<T>(all)}) {}
};

// Registers the enumerators of an enumeration by their names:
//
//   const EnumTable<BattleKind> kBattleKind = Members<BattleKind::Plunder, BattleKind::Duel>{};
template <class E>
struct EnumTable {
  EnumTable(std::initializer_list<EnumMember> members) { TypeRegistration::addEnum(editableTypeOf<E>(), members); }
  template <auto... values>
  EnumTable(Members<values...>) {
    std::vector<EnumMember> members = {EnumMember("", values)...};
    giveNames<values...>(members);
    TypeRegistration::addEnum(editableTypeOf<E>(), std::move(members));
  }
};

}  // namespace Ostra
