#pragma once

#include <boost/json/value.hpp>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>

namespace Ostra {

using Json = boost::json::value;
using JsonObject = boost::json::object;  // keeps the order of its members if you remove them with stable_erase
using JsonArray = boost::json::array;

// `what` names the source in an error: "Reading Doors.json: line 3, column 7: syntax error".
Json parseJson(std::string_view text, std::string_view what);
// Like parseJson(), but faster, because it allocates the document's memory in a few blocks. Use it for a large text if
// the result is soon deleted: a copy of any part keeps the memory of the whole document.
Json parseLargeJson(std::string_view text, std::string_view what);

struct JsonStyle {
  bool ascii = false;   // writes characters beyond ASCII as \u escapes
  bool indent = false;  // puts each member and each entry of a list on its own line
};
std::string writeJson(const Json& value, JsonStyle style = {});

// Returns a member of an object; null if `value` isn't an object or has no such member.
const Json* member(const Json& value, std::string_view name);

// Returns any value as text: strings without quotes, numbers in decimal, null as an empty text, the rest as JSON.
std::string jsonText(const Json& value);

// Reads a whole number, or a string with its digits. Throws for anything else, or if the number is out of range.
int64_t jsonInteger(const Json& value, int64_t least, int64_t most);
template <class T>
T jsonInteger(const Json& value) {
  return static_cast<T>(jsonInteger(value, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
}

}  // namespace Ostra
