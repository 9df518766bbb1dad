#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "values/Json.h"

namespace Ostra {

// These functions read required members of the server's messages. If a member is missing or has another type, they
// throw an error with the member's name. Numbers may be written as texts.
const Json& needJson(const Json& object, std::string_view key);
const JsonArray& needList(const Json& object, std::string_view key);
int32_t needInt(const Json& object, std::string_view key);
int64_t needLong(const Json& object, std::string_view key);
std::string needText(const Json& object, std::string_view key);  // a JSON null becomes an empty text

}  // namespace Ostra
