#include "Cities.h"

#include <sqlite3.h>

#include "Defaults.h"

namespace Ostra {

class Cities::Statement {
public:
  Statement(const Cities& cities, std::string_view text, const Player& player) : database_(cities.database_.get()) {
    check(sqlite3_prepare_v2(database_, text.data(), static_cast<int>(text.size()), &statement_, nullptr));
    sqlite3_bind_int64(statement_, 1, player.user);
    sqlite3_bind_int64(statement_, 2, player.server);
  }
  ~Statement() { sqlite3_finalize(statement_); }

  void bind(int place, std::string_view text) {
    sqlite3_bind_text(statement_, place, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
  }
  bool step() {
    const int result = sqlite3_step(statement_);
    if (result != SQLITE_ROW && result != SQLITE_DONE) check(result);
    return result == SQLITE_ROW;
  }
  std::string_view text() const {
    return {reinterpret_cast<const char*>(sqlite3_column_text(statement_, 0)),
        static_cast<size_t>(sqlite3_column_bytes(statement_, 0))};
  }

private:
  void check(int result) const {
    if (result != SQLITE_OK) throw Error("The cities can't be kept: {}", sqlite3_errmsg(database_));
  }

  sqlite3* database_;
  sqlite3_stmt* statement_ = nullptr;
};

void Cities::Close::operator()(sqlite3* database) const { sqlite3_close(database); }

Cities::Cities(const GameTables& tables, Json newCity, const std::filesystem::path& file)
    : tables_(tables), newCity_(std::move(newCity)), lords_(tables, newCity_) {
  sqlite3* opened = nullptr;
  const int result = sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &opened);
  database_.reset(opened);
  constexpr const char* kSetup =
      "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
      "CREATE TABLE IF NOT EXISTS cities (user INTEGER, server INTEGER, city TEXT, PRIMARY KEY (user, server))";
  if (result != SQLITE_OK || sqlite3_exec(opened, kSetup, nullptr, nullptr, nullptr) != SQLITE_OK)
    throw Error("Opening the cities in {}: {}", file.string(), sqlite3_errmsg(opened));
}

JsonArray Cities::answer(const Player& player, const City::Request& request) {
  const JsonObject before = get(player);
  JsonObject city = before;
  JsonArray replies = City(*this, tables_, city, request).answer();
  if (city != before) set(player, city);
  return replies;
}

JsonObject Cities::get(const Player& player) const {
  Statement statement(*this, "SELECT city FROM cities WHERE user = ? AND server = ?", player);
  return statement.step() ? parseJson(statement.text(), "a kept city").as_object() : newCity_.as_object();
}

void Cities::set(const Player& player, const JsonObject& city) {
  Statement statement(*this, "INSERT OR REPLACE INTO cities VALUES (?, ?, ?)", player);
  const std::string text = writeJson(city);
  statement.bind(3, text);
  statement.step();
}

int64_t Cities::neighbourOf(City& city, const std::vector<int64_t>& met, int32_t direction) {
  const int32_t hall = std::clamp(city.hallLevel() + direction, 1, 10);  // nobody is above the highest
  std::vector<int64_t> hat;
  for (int64_t id = Lords::kAbove + 1; id <= Lords::kAbove + Lords::kCount; ++id) {
    const int32_t apart = std::abs(Lords::hallOf(id) - hall);
    if (apart <= (direction == 0 ? 1 : 0) && std::ranges::find(met, id) == met.end())
      hat.push_back(id);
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
