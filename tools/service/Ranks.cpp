#include "Ranks.h"

#include <algorithm>

#include "Cities.h"
#include "Match.h"

namespace Ostra {

namespace {

constexpr int64_t kShown = 100;
constexpr const char* kScores[] = {"honour", "might", "exp"};

JsonObject describe(City& city) {
  const JsonObject& who = groupIn(city.kept, "userExInfoVO");
  const JsonArray heroes = headsOf(city, "attackLineup");
  int64_t might = 0;
  for (const Json& hero : heroes) might += hero.at("might").to_number<int64_t>();
  return {{"userId", city.id}, {"userName", city.kept["name"]}, {"name", city.kept["name"]},
      {"cityName", city.kept["name"]}, {"cityLevel", city.level()},
      {"vipLevel", number(groupIn(city.kept, "cityVipInfo"), "vipLevel")},
      {"title", who.at("title").is_string() ? who.at("title") : Json("")}, {"activityTitle", ""},
      {"head", who.at("head")}, {"heros", heroes}, {"honour", number(groupIn(city.kept, "propertyIntValue"), "Honor")},
      {"might", might}, {"exp", number(city.kept, "exp")}};
}

}  // namespace

void Ranks::keep(City& city) {
  const JsonObject card = describe(city);
  const auto score = [&](Score by) { return card.at(kScores[by]).to_number<int64_t>(); };
  store_.run("INSERT OR REPLACE INTO cards VALUES (?, ?, ?, ?, ?)", city.id, score(kHonour), score(kMight),
      score(kExperience), writeJson(card));
}

JsonObject Ranks::cardOf(int64_t id) {
  if (!Lords::isOne(id)) {
    Store::Query kept(store_, "SELECT card FROM cards WHERE id = ?", id);
    if (!kept.next()) throw Refusal("There is no player {}", id);
    return parseJson(kept.text(0), "a player's card").as_object();
  }
  if (const auto known = lords_.find(id); known != lords_.end()) return known->second;
  JsonObject kept = cities_.neighbour(id);
  const City::Request nothing;
  City city(cities_, tables_, kept, nothing, id);
  return lords_[id] = describe(city);
}

int64_t Ranks::scoreOf(int64_t lord, Score by) {
  return by == kHonour ? Lords::honourOf(lord) : cardOf(lord).at(kScores[by]).to_number<int64_t>();
}

// They stand in their order: the strongest first.
int64_t Ranks::lordsAbove(int64_t score, Score by) {
  int64_t from = 0, to = Lords::kCount;
  while (from < to) {
    const int64_t middle = (from + to) / 2;
    if (scoreOf(Lords::kAbove + 1 + middle, by) > score)
      from = middle + 1;
    else
      to = middle;
  }
  return from;
}

JsonArray Ranks::list(Score by, int64_t player) {
  struct Place {
    int64_t score, id;
  };
  std::vector<Place> best;
  const std::string column = kScores[by];
  const std::string isNear = fmt::format("id % {} = {}", PlayerId::kServers, PlayerId::of(player).server);
  for (Store::Query players(store_,
           fmt::format("SELECT id, {0} FROM cards WHERE {1} ORDER BY {0} DESC LIMIT ?", column, isNear), kShown);
       players.next();)
    best.push_back({players.number(1), players.number(0)});
  for (int64_t id = Lords::kAbove + 1; id <= Lords::kAbove + kShown; ++id) best.push_back({scoreOf(id, by), id});
  std::ranges::stable_sort(best, std::greater(), &Place::score);
  best.resize(kShown);

  JsonArray rows;
  const auto add = [&](const Place& place, int64_t rank) {
    JsonObject row = cardOf(place.id);
    row["rank"] = rank;
    row["score"] = place.score;
    rows.push_back(std::move(row));
  };
  for (const Place& place : best) add(place, static_cast<int64_t>(rows.size()) + 1);
  if (player == 0 || std::ranges::count(best, player, &Place::id) > 0) return rows;
  Store::Query own(store_, fmt::format("SELECT {} FROM cards WHERE id = ?", column), player);
  if (!own.next()) return rows;
  Store::Query above(
      store_, fmt::format("SELECT count(*) FROM cards WHERE {} > ? AND {}", column, isNear), own.number(0));
  above.next();
  add({own.number(0), player}, above.number(0) + lordsAbove(own.number(0), by) + 1);
  return rows;
}

}  // namespace Ostra
