#include "Cities.h"

#include <algorithm>

#include "Defaults.h"

namespace Ostra {

Cities::Cities(const GameTables& tables, Json newCity, Store& store)
    : tables_(tables), newCity_(std::move(newCity)), lords_(tables, newCity_), store_(store) {}

JsonArray Cities::answer(const Player& player, const City::Request& request) {
  const JsonObject before = get(player);
  JsonObject city = before;
  City visited(*this, tables_, city, request);
  JsonArray replies = visited.answer();
  if (city == before) return replies;
  visited.secrets()["time"] = toMs(visited.now);
  set(player, city);
  return replies;
}

bool Cities::has(const Player& player) const {
  return Store::Query(store_, "SELECT 1 FROM cities WHERE user = ? AND server = ?", player.user, player.server).next();
}

JsonObject Cities::get(const Player& player) const {
  Store::Query kept(store_, "SELECT city FROM cities WHERE user = ? AND server = ?", player.user, player.server);
  return kept.next() ? parseJson(kept.text(0), "a kept city").as_object() : newCity_.as_object();
}

void Cities::set(const Player& player, const JsonObject& city) {
  store_.run("INSERT OR REPLACE INTO cities VALUES (?, ?, ?)", player.user, player.server, writeJson(city));
}

int64_t Cities::neighbourOf(City& city, const std::vector<int64_t>& met, int32_t direction) {
  const int32_t hall = std::clamp(city.hallLevel() + direction, 1, 10);  // nobody is above the highest
  std::vector<int64_t> hat;
  for (int64_t id = Lords::kAbove + 1; id <= Lords::kAbove + Lords::kCount; ++id) {
    const int32_t apart = std::abs(Lords::hallOf(id) - hall);
    if (apart <= (direction == 0 ? 1 : 0) && std::ranges::find(met, id) == met.end()) hat.push_back(id);
  }
  if (hat.empty()) return 0;
  return hat[static_cast<size_t>(city.chance().whole(0, static_cast<int32_t>(hat.size())))];
}

// The one of that number; none when it is new.
static JsonObject* standing(JsonObject& city, const JsonObject& thing) {
  const Json* const id = thing.if_contains("instanceId");
  for (Json& each : city["instances"].as_array())
    if (id && each.at("instanceId") == *id) return &each.as_object();
  return nullptr;
}

void Cities::change(const Player& player, const JsonObject& more) {
  JsonObject city = get(player);
  Json& newest = city["propertyLongValue"].as_object()["Max_Instance_ID"];
  for (const auto& [key, value] : more) {
    if (key != "instances") {
      city[key] = value;
      continue;
    }
    for (const Json& each : value.as_array()) {
      JsonObject thing = each.as_object();
      if (JsonObject* const there = standing(city, thing)) {
        for (const auto& [name, changed] : thing) (*there)[name] = changed;
        continue;
      }
      if (!thing.contains("instanceId")) thing["instanceId"] = newest = newest.to_number<int64_t>() + 1;
      complete(thing);
      city["instances"].as_array().push_back(std::move(thing));
    }
  }
  set(player, city);
}

}  // namespace Ostra
