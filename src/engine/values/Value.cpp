/*
 * Converts a Value to text or to a whole number, and words the error for a wrong kind. Both
 * conversions choose by kind() and then read through as(), which calls throwWrongKind() on a
 * mismatch.
 */
#include "values/Value.h"

#include <charconv>

namespace Ostra {

namespace {

// Indexed by Value::Kind, so the order must match the enum.
constexpr std::string_view kKindNames[] = {
    "none", "bool", "byte", "int32", "int64", "float", "double", "text", "vector", "list", "map", "handle", "object"};

template <class T>
std::string shortest(T value) {
  char buffer[400];  // fixed notation: a double can need more than 300 characters
  const auto end = std::to_chars(buffer, std::end(buffer), value, std::chars_format::fixed);
  return {buffer, end.ptr};
}

}  // namespace

std::string_view kindName(Value::Kind kind) { return kKindNames[static_cast<size_t>(kind)]; }

std::string numberText(double value) { return shortest(value); }
// Not widened to double, which would turn 0.1f into "0.10000000149011612" instead of "0.1".
std::string numberText(float value) { return shortest(value); }

std::string Value::text() const {
  switch (kind()) {
    case Kind::Bool: return as<bool>() ? "true" : "false";
    case Kind::Byte: return fmt::format_int(as<uint8_t>()).str();
    case Kind::Int32: return fmt::format_int(as<int32_t>()).str();
    case Kind::Int64: return fmt::format_int(as<int64_t>()).str();
    case Kind::Float: return numberText(as<float>());
    case Kind::Double: return numberText(as<double>());
    case Kind::Text: return as<std::string>();
    case Kind::Vector: {
      const vec3& v = as<vec3>();
      return fmt::format("({}, {}, {})", numberText(v.x), numberText(v.y), numberText(v.z));
    }
    case Kind::List: {
      std::string joined;
      // Nested lists are flattened: 1 and a list of 2 and 3 give "1, 2, 3".
      for (const Value& entry : as<ValueList>()) joined += (joined.empty() ? "" : ", ") + entry.text();
      return joined;
    }
    default: return {};
  }
}

int64_t Value::whole() const {
  switch (kind()) {
    case Kind::Byte: return as<uint8_t>();
    case Kind::Int32: return as<int32_t>();
    // Throws for each kind but Int64, so a text with digits isn't converted.
    default: return as<int64_t>();
  }
}

void Value::throwWrongKind(const std::type_info& wanted) const {
  // A string gets a fixed name, because its demangled one is a long template name. Reading an
  // Int32 as std::string gives "A value holds int32, not text".
  throw Error(
      "A value holds {}, not {}", kindName(kind()), wanted == typeid(std::string) ? "text" : readableTypeName(wanted));
}

}  // namespace Ostra
