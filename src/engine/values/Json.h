#pragma once

#include <boost/json/value.hpp>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>

namespace Ostra {

using Json = boost::json::value;
using JsonObject = boost::json::object;  // keeps its order: remove members with stable_erase
using JsonArray = boost::json::array;

// `what` names the text in the error: "Reading Doors.json: line 3, column 7: syntax error".
Json parseJson(std::string_view text, std::string_view what);
// For a large text that is read and dropped again: several times as fast to make and to free on a worker. A copy of any
// part keeps the memory of the whole.
Json parseLargeJson(std::string_view text, std::string_view what);

struct JsonStyle {
  bool ascii = false;   // everything beyond ASCII as \u escapes
  bool indent = false;  // for people: one member a line
};
std::string writeJson(const Json& value, JsonStyle style = {});

// A member of an object; none when `value` is no object or has no such member.
const Json* member(const Json& value, std::string_view name);

// Any value as a text: strings without quotes, numbers in decimal, null as nothing, the rest as JSON.
std::string jsonText(const Json& value);

// A whole number, or a text of its digits. Throws when it is neither, or doesn't fit.
int64_t jsonInteger(const Json& value, int64_t least, int64_t most);
template <class T>
T jsonInteger(const Json& value) {
  return static_cast<T>(jsonInteger(value, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
}

}  // namespace Ostra
