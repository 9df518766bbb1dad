#include "Cities.h"

#include <algorithm>

#include "Defaults.h"

namespace Ostra {

Cities::Cities(const GameTables& tables, Json newCity, ServiceDatabase& database)
    : ranks(*this, tables, database),
      replays(database),
      orders(database),
      tables_(tables),
      newCity_(std::move(newCity)),
      botPlayers_(tables, newCity_),
      database_(database) {}

JsonArray Cities::answer(const Player& player, const City::Request& request) {
  announcements.clear();
  const std::string before = textOf(player);
  StoredCity city(std::move(parseLargeJson(before, "a stored city").as_object()));
  city.followClock(request.time);
  City visited(*this, tables_, city, request, player.longId());
  JsonArray replies = visited.answer();
  const std::string client = city.clientText();
  if (city.text(client) == before) return replies;
  city.serverOnly.time = visited.now;
  set(player, city, city.text(client));
  return replies;
}

void Cities::bringUpToDate(StoredCity& city) const { completeCity(tables_, newCity_, city); }

bool Cities::has(const Player& player) const {
  return ServiceDatabase::Query(
      database_, "SELECT 1 FROM cities WHERE user = ? AND server = ?", player.user, player.server)
      .next();
}

std::string Cities::textOf(const Player& player) const {
  ServiceDatabase::Query stored(
      database_, "SELECT city FROM cities WHERE user = ? AND server = ?", player.user, player.server);
  return stored.next() ? std::string(stored.text(0)) : writeJson(newCity_);
}

JsonObject Cities::get(const Player& player) const {
  return std::move(parseLargeJson(textOf(player), "a stored city").as_object());
}

void Cities::set(const Player& player, const StoredCity& city, std::string_view text) {
  database_.run("INSERT INTO cities VALUES (?, ?, ?) ON CONFLICT (user, server) DO UPDATE SET city = excluded.city",
      player.user, player.server, text);
  int64_t hall = 0, shield = 0;
  for (const Json& each : city.at(field::kThings).as_array())
    if (nameOf(each) == "TownHall") hall = each.at(key::kLevel).to_number<int64_t>();
  if (const Json* const buffs = city.find(field::kBuffs))
    for (const Json& buff : buffs->as_array())
      if (nameOf(buff) == "Shield") shield = buff.at(key::kEndTime).to_number<int64_t>();
  const Json* const honour = city.at(field::kCounts).as_object().if_contains(key::kHonour);
  // Most requests change neither the level of the town hall nor the honour nor the shield. Then the last line of the
  // SQL statement avoids a write.
  database_.run(
      "INSERT INTO players VALUES (?, ?, ?, ?) ON CONFLICT (id) DO UPDATE SET hall = excluded.hall, "
      "honour = excluded.honour, shield = excluded.shield "
      "WHERE (hall, honour, shield) <> (excluded.hall, excluded.honour, excluded.shield)",
      player.longId(), hall, honour ? honour->to_number<int64_t>() : 0, shield);
}

// Returns the city's building or decoration with the same id as `thing`; null: there is none, or `thing` has no id.
static JsonObject* storedThing(JsonObject& city, const JsonObject& thing) {
  const Json* const id = thing.if_contains(key::kId);
  for (Json& each : city[field::kThings].as_array())
    if (id && each.at(key::kId) == *id) return &each.as_object();
  return nullptr;
}

void Cities::change(const Player& player, const JsonObject& more) {
  JsonObject city = get(player);
  Json& newest = city[field::kLongValues].as_object()[key::kNewestThing];
  for (const auto& [key, value] : more) {
    if (key != field::kThings.name) {
      city[key] = value;
      continue;
    }
    for (const Json& each : value.as_array()) {
      JsonObject thing = each.as_object();
      if (JsonObject* const there = storedThing(city, thing)) {
        for (const auto& [name, changed] : thing) (*there)[name] = changed;
        continue;
      }
      if (!thing.contains(key::kId)) thing[key::kId] = newest = newest.to_number<int64_t>() + 1;
      complete(thing);
      city[field::kThings].as_array().push_back(std::move(thing));
    }
  }
  set(player, std::move(city));
}

}  // namespace Ostra
