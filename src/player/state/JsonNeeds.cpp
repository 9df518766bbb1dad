#include "state/JsonNeeds.h"

#include "values/Error.h"

namespace Ostra {

namespace {

template <class T>
T number(const Json& object, std::string_view key) {
  const Json& value = needJson(object, key);
  try {
    return jsonInteger<T>(value);
  } catch (const std::exception&) {
    throw Error("'{}' isn't a whole number, or is too large: {}", key, jsonText(value));
  }
}

}  // namespace

const Json& needJson(const Json& object, std::string_view key) {
  if (const Json* const found = member(object, key)) return *found;
  throw Error("The server's data is incomplete: '{}' is missing", key);
}

const JsonArray& needList(const Json& object, std::string_view key) {
  if (const JsonArray* const list = needJson(object, key).if_array()) return *list;
  throw Error("'{}' isn't a list", key);
}

int32_t needInt(const Json& object, std::string_view key) { return number<int32_t>(object, key); }
int64_t needLong(const Json& object, std::string_view key) { return number<int64_t>(object, key); }

std::string needText(const Json& object, std::string_view key) {
  const Json& value = needJson(object, key);
  if (value.is_object() || value.is_array()) throw Error("'{}' isn't a text", key);
  return jsonText(value);
}

}  // namespace Ostra
