#pragma once

#include <algorithm>

#include "Keys.h"
#include "rules/Purse.h"
#include "world/FrameClock.h"

// Functions for the JSON of a stored city.
namespace Ostra {

inline int64_t toMs(WallTime time) {
  return std::chrono::duration_cast<std::chrono::milliseconds>(time.time_since_epoch()).count();
}
inline WallTime fromMs(const Json& time) { return WallTime(std::chrono::milliseconds(time.to_number<int64_t>())); }

// A record that a function only reads, such as a building. It can be a JSON object, or a value that contains one.
class ReadRecord {
public:
  ReadRecord(const JsonObject& object) : object_(object) {}
  ReadRecord(const Json& value) : object_(value.as_object()) {}
  const Json& operator[](JsonKey key) const { return object_.at(key); }  // throws if there is no such member
  const Json* find(JsonKey key) const { return object_.if_contains(key); }

private:
  const JsonObject& object_;
};

inline int32_t number(ReadRecord record, JsonKey key) {  // 0: there is no such number
  const Json* const value = record.find(key);
  return value && value->is_number() ? value->to_number<int32_t>() : 0;
}
// Return a member as text or as time. WallTime() means that there is no time. Throw if there is no such member.
inline std::string textIn(ReadRecord record, JsonKey key) { return jsonText(record[key]); }
inline WallTime timeIn(ReadRecord record, JsonKey key) { return fromMs(record[key]); }

// Adds to a counter, which stays between 0 and the maximum of int32_t. Returns the new value.
inline int32_t addTo(JsonObject& record, JsonKey key, int32_t more = 1) {
  const int32_t sum = rules::changed(number(record, key), more);
  record[key] = sum;
  return sum;
}

inline JsonArray& listIn(JsonObject& record, JsonKey key) {
  Json& list = record[key];
  if (!list.is_array()) list = JsonArray();
  return list.get_array();
}
inline JsonObject& groupIn(JsonObject& record, JsonKey key) {
  Json& group = record[key];
  if (!group.is_object()) group = JsonObject();
  return group.get_object();
}

inline void eraseIf(JsonArray& from, const auto& test) {
  if (from.empty()) return;  // erase() would write to the storage that the empty lists of all threads share
  from.erase(std::remove_if(from.begin(), from.end(), test), from.end());
}

// --- Members that many records have. These functions throw if there is no such member.

inline int64_t idOf(ReadRecord record) { return record[key::kId].to_number<int64_t>(); }
inline bool hasId(ReadRecord record, int64_t id) { return idOf(record) == id; }
inline std::string nameOf(ReadRecord record) {  // the code name, such as "TownHall" or "Her_yunque"
  const Json* const codename = record.find(key::kCodename);
  return jsonText(codename ? *codename : record[key::kCodeName]);
}
inline int32_t levelOf(ReadRecord record) { return record[key::kLevel].to_number<int32_t>(); }
inline WallTime startOf(ReadRecord record) { return timeIn(record, key::kStartTime); }
inline WallTime endOf(ReadRecord record) { return timeIn(record, key::kEndTime); }

inline int64_t attribute(ReadRecord building, std::string_view name) {  // 0: the building has no such attribute
  if (const Json* const all = building.find(key::kAttributes))
    for (const Json& each : all->as_array())
      if (nameOf(each) == name) return each.at(key::kValue).to_number<int64_t>();
  return 0;
}
inline void setAttribute(JsonObject& building, std::string_view name, Json value) {
  JsonArray& all = listIn(building, key::kAttributes);
  eraseIf(all, [&](const Json& each) { return nameOf(each) == name; });
  all.push_back({{key::kCodeName, name}, {key::kValue, std::move(value)}});
}

}  // namespace Ostra
