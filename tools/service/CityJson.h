#pragma once

#include <algorithm>

#include "rules/Purse.h"
#include "values/Json.h"
#include "world/FrameClock.h"

// Functions for times, numbers and lists in the JSON of a stored city.
namespace Ostra {

inline int64_t toMs(WallTime time) {
  return std::chrono::duration_cast<std::chrono::milliseconds>(time.time_since_epoch()).count();
}
inline WallTime fromMs(const Json& time) { return WallTime(std::chrono::milliseconds(time.to_number<int64_t>())); }

inline int32_t number(const JsonObject& object, std::string_view name) {  // 0: there is no such member
  const Json* const value = object.if_contains(name);
  return value && value->is_number() ? value->to_number<int32_t>() : 0;
}

// Adds to a counter, which stays within its 32 bits. Returns the new value.
inline int32_t addTo(JsonObject& object, std::string_view name, int32_t more = 1) {
  const int32_t sum = rules::changed(number(object, name), more);
  object[name] = sum;
  return sum;
}

inline JsonArray& listIn(JsonObject& object, std::string_view name) {
  Json& list = object[name];
  if (!list.is_array()) list = JsonArray();
  return list.get_array();
}
inline JsonObject& groupIn(JsonObject& object, std::string_view name) {
  Json& group = object[name];
  if (!group.is_object()) group = JsonObject();
  return group.get_object();
}

inline void eraseIf(JsonArray& from, const auto& test) {
  from.erase(std::remove_if(from.begin(), from.end(), test), from.end());
}

// --- Things with a code name, a level or an id: buildings, heroes, soldiers and slots of armour.

inline std::string nameOf(const JsonObject& thing) { return jsonText(thing.at("codename")); }
inline int32_t levelOf(const JsonObject& thing) { return thing.at("level").to_number<int32_t>(); }
inline bool hasId(const Json& thing, int64_t id) { return thing.at("instanceId").to_number<int64_t>() == id; }

inline int64_t attribute(const JsonObject& building, std::string_view name) {  // 0: the building has no such attribute
  if (const Json* const all = building.if_contains("att"))
    for (const Json& each : all->as_array())
      if (jsonText(each.at("codeName")) == name) return each.at("value").to_number<int64_t>();
  return 0;
}
inline void setAttribute(JsonObject& building, std::string_view name, Json value) {
  JsonArray& all = listIn(building, "att");
  eraseIf(all, [&](const Json& each) { return jsonText(each.at("codeName")) == name; });
  all.push_back({{"codeName", name}, {"value", std::move(value)}});
}

}  // namespace Ostra
