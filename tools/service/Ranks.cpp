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
  const JsonArray heroes = headsOf(fightersOf(city, "attackLineup"));
  int64_t might = 0;
  for (const Json& hero : heroes) might += hero.at("might").to_number<int64_t>();
  return {{"userId", city.id}, {"userName", city.kept["name"]}, {"name", city.kept["name"]},
      {"cityName", city.kept["name"]}, {"cityLevel", city.level()},
      {"vipLevel", number(groupIn(city.kept, "cityVipInfo"), "vipLevel")}, {"title", city.title()},
      {"activityTitle", ""}, {"head", who.at("head")}, {"heros", heroes},
      {"arena", headsOf(fightersOf(city, "arenaDefenseLineup"))},
      {"honour", number(groupIn(city.kept, "propertyIntValue"), "Honor")}, {"might", might},
      {"exp", number(city.kept, "exp")}};
}

}  // namespace

// Players of his server. Lords have a place on each.
static std::string nearTo(int64_t id) {
  return Lords::isOne(id) ? "" : fmt::format(" AND id % {} = {}", PlayerId::kServers, PlayerId::of(id).server);
}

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

int64_t Ranks::scoreOf(int64_t id, Score by) {
  if (Lords::isOne(id) && by == kHonour) return Lords::honourOf(id);
  return cardOf(id).at(kScores[by]).to_number<int64_t>();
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

JsonObject Ranks::rowOf(int64_t id, Score by) {
  const int64_t score = scoreOf(id, by);
  Store::Query above(store_, fmt::format("SELECT count(*) FROM cards WHERE {} > ?{}", kScores[by], nearTo(id)), score);
  above.next();
  JsonObject row = cardOf(id);
  row["rank"] = above.number(0) + lordsAbove(score, by) + 1;
  row["score"] = score;
  return row;
}

JsonArray Ranks::list(Score by, int64_t player) {
  struct Place {
    int64_t score, id;
  };
  std::vector<Place> best;
  const std::string text =
      fmt::format("SELECT id, {0} FROM cards WHERE {0} >= 0{1} ORDER BY {0} DESC LIMIT ?", kScores[by], nearTo(player));
  for (Store::Query players(store_, text, kShown); players.next();)
    best.push_back({players.number(1), players.number(0)});
  for (int64_t id = Lords::kAbove + 1; id <= Lords::kAbove + kShown; ++id) best.push_back({scoreOf(id, by), id});
  std::ranges::stable_sort(best, std::greater(), &Place::score);
  best.resize(kShown);

  JsonArray rows;
  for (const Place& place : best) {
    JsonObject row = cardOf(place.id);
    row["rank"] = static_cast<int64_t>(rows.size()) + 1;
    row["score"] = place.score;
    rows.push_back(std::move(row));
  }
  const bool isThere = std::ranges::count(best, player, &Place::id) > 0;
  if (!isThere && Store::Query(store_, "SELECT id FROM cards WHERE id = ?", player).next())
    rows.push_back(rowOf(player, by));
  return rows;
}

}  // namespace Ostra
