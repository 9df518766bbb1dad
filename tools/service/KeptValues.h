#pragma once

#include <algorithm>

#include "values/Json.h"
#include "world/Clock.h"

// How a kept city writes times and numbers.
namespace Ostra {

inline int64_t toMs(WallTime time) {
  return std::chrono::duration_cast<std::chrono::milliseconds>(time.time_since_epoch()).count();
}
inline WallTime fromMs(const Json& time) { return WallTime(std::chrono::milliseconds(time.to_number<int64_t>())); }

inline int32_t number(const JsonObject& object, std::string_view name) {  // 0 when there is none
  const Json* const value = object.if_contains(name);
  return value && value->is_number() ? value->to_number<int32_t>() : 0;
}

inline JsonArray& listIn(JsonObject& object, std::string_view name) {
  Json& list = object[name];
  if (!list.is_array()) list = JsonArray();
  return list.get_array();
}

inline void eraseIf(JsonArray& from, const auto& test) {
  from.erase(std::remove_if(from.begin(), from.end(), test), from.end());
}

}  // namespace Ostra
