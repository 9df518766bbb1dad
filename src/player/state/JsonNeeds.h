#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "values/Json.h"

namespace Ostra {

// Members of what the server says that have to be there: one that is missing, or of another kind, throws and is named.
// Numbers may be texts of their digits.
const Json& needJson(const Json& object, std::string_view key);
const JsonArray& needList(const Json& object, std::string_view key);
int32_t needInt(const Json& object, std::string_view key);
int64_t needLong(const Json& object, std::string_view key);
std::string needText(const Json& object, std::string_view key);  // null is empty

}  // namespace Ostra
