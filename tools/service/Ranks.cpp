#include "Ranks.h"

#include <algorithm>

#include "Cities.h"
#include "Match.h"
#include "requests/Activities.h"
#include "rules/Days.h"
#include "tables/exp_levelsTableItem.h"
#include "tables/heroTableItem.h"

namespace Ostra {

namespace {

constexpr int64_t kShown = 100;
constexpr const char* kScores[] = {"honour", "might", "exp"};
constexpr const char* kTitles[] = {"UI_Rank_Honor", "UI_Rank_Might", "UI_Rank_Level"};

JsonObject describe(City& city) {
  const JsonObject& who = groupIn(city.stored, field::kWho);
  const JsonArray heroes = headsOf(fightersOf(city, field::kAttackers));
  int64_t might = 0;
  for (const Json& hero : heroes) might += hero.at(key::kCombatPower).to_number<int64_t>();
  return {{"userId", city.id}, {"userName", city.stored[field::kName]}, {"name", city.stored[field::kName]},
      {"cityName", city.stored[field::kName]}, {"cityLevel", city.level()}, {"vipLevel", city.vipLevel()},
      {"title", city.title()}, {"activityTitle", ""}, {"head", who.at(key::kHead)}, {"heros", heroes},
      {"arena", headsOf(fightersOf(city, field::kArenaLineup))}, {"honour", city.honour()}, {"might", might},
      {"exp", number(city.stored, field::kExp)}};
}

bool holds(const JsonArray& rows, int64_t player) {
  return std::ranges::any_of(rows, [&](const Json& row) { return row.at(key::kUserId) == player; });
}

}  // namespace

// Returns an SQL condition that selects the players on the server of this player. For a bot it is empty, because bots
// take part in the rankings of all servers.
static std::string sameServerCondition(int64_t id) {
  return BotPlayers::isBot(id) ? "" : fmt::format(" AND id % {} = {}", PlayerId::kServers, PlayerId::of(id).server);
}

void Ranks::update(City& city) {
  const JsonObject card = describe(city);
  const auto score = [&](Score by) { return card.at(kScores[by]).to_number<int64_t>(); };
  ServiceDatabase::Query before(database_, "SELECT honour, might, exp FROM cards WHERE id = ?", city.id);
  const bool isKnown = before.next();
  for (const Score by : {kHonour, kCombatPower, kExperience}) {
    const int64_t last = isKnown ? before.number(by) : 0;
    if (score(by) > last && isFirst(city.id, by, score(by)) && !isFirst(city.id, by, last))
      city.announce("UI_News_First", city.text(kTitles[by]));
  }
  database_.run("INSERT OR REPLACE INTO cards VALUES (?, ?, ?, ?, ?)", city.id, score(kHonour), score(kCombatPower),
      score(kExperience), writeJson(card));
}

JsonObject Ranks::cardOf(int64_t id) {
  if (!BotPlayers::isBot(id)) {
    ServiceDatabase::Query stored(database_, "SELECT card FROM cards WHERE id = ?", id);
    if (!stored.next()) throw Refusal("Player {} doesn't exist", id);
    JsonObject card = parseJson(stored.text(0), "a player's card").as_object();
    // An update may have removed heroes since the player's last login.
    for (const JsonKey lineup : {key::kHeroes, key::kArenaHeroes})
      eraseIf(listIn(card, lineup), [&](const Json& hero) { return !tables_.get<heroTableItem>().find(nameOf(hero)); });
    return card;
  }
  if (const auto known = botPlayers_.find(id); known != botPlayers_.end()) return known->second;
  StoredCity stored = cities_.cityOf(id);
  const City::Request nothing;
  City city(cities_, tables_, stored, nothing, id);
  return botPlayers_[id] = describe(city);
}

int64_t Ranks::scoreOf(int64_t id, Score by) {
  if (BotPlayers::isBot(id) && by == kHonour) return BotPlayers::honourOf(id);
  return cardOf(id).at(kScores[by]).to_number<int64_t>();
}

bool Ranks::isFirst(int64_t id, Score by, int64_t score) {
  ServiceDatabase::Query others(database_,
      fmt::format("SELECT 1 FROM cards WHERE {} >= ? AND id <> ?{}", kScores[by], sameServerCondition(id)), score, id);
  return !others.next() && scoreOf(BotPlayers::kAbove + 1, by) < score;
}

// Returns the number of bots with a higher score, by a binary search: bots are sorted by honour and experience. For
// combat power the number is approximate, because bots with equal town halls aren't sorted by it.
int64_t Ranks::botsAbove(int64_t score, Score by) {
  int64_t from = 0, to = BotPlayers::kCount;
  while (from < to) {
    const int64_t middle = (from + to) / 2;
    if (scoreOf(BotPlayers::kAbove + 1 + middle, by) > score)
      from = middle + 1;
    else
      to = middle;
  }
  return from;
}

JsonObject Ranks::rowOf(int64_t id, Score by) {
  const int64_t score = scoreOf(id, by);
  ServiceDatabase::Query above(
      database_, fmt::format("SELECT count(*) FROM cards WHERE {} > ?{}", kScores[by], sameServerCondition(id)), score);
  above.next();
  JsonObject row = cardOf(id);
  row[key::kPlaceInRanking] = above.number(0) + botsAbove(score, by) + 1;
  row[key::kScore] = score;
  return row;
}

// Clients show the level that belongs to the experience. If the experience exceeds the table, they would show a level
// that doesn't exist.
static void limitToLastLevel(JsonArray& rows, const Table<exp_levelsTableItem>& levels) {
  int64_t most = -1;
  for (const exp_levelsTableItem& level : levels) most += level.ExpPoints;
  for (Json& row : rows) row.as_object()[key::kScore] = std::min(most, row.at(key::kScore).to_number<int64_t>());
}

JsonArray Ranks::list(Score by, int64_t player) {
  std::vector<PlayerScore> best;
  const std::string text = fmt::format("SELECT id, {0} FROM cards WHERE {0} >= 0{1} ORDER BY {0} DESC LIMIT ?",
      kScores[by], sameServerCondition(player));
  for (ServiceDatabase::Query players(database_, text, kShown); players.next();)
    best.push_back({players.number(1), players.number(0)});
  for (int64_t id = BotPlayers::kAbove + 1; id <= BotPlayers::kAbove + kShown; ++id)
    best.push_back({scoreOf(id, by), id});
  JsonArray rows = rowsOf(std::move(best));
  if (!holds(rows, player) && ServiceDatabase::Query(database_, "SELECT id FROM cards WHERE id = ?", player).next())
    rows.push_back(rowOf(player, by));
  if (by == kExperience) limitToLastLevel(rows, tables_.get<exp_levelsTableItem>());
  return rows;
}

JsonArray Ranks::rowsOf(std::vector<PlayerScore> best) {
  std::ranges::stable_sort(best, std::greater(), &PlayerScore::score);
  best.resize(std::min<size_t>(best.size(), kShown));
  JsonArray rows;
  for (const PlayerScore& place : best) {
    JsonObject row = cardOf(place.id);
    row[key::kPlaceInRanking] = static_cast<int64_t>(rows.size()) + 1;
    row[key::kScore] = place.score;
    rows.push_back(std::move(row));
  }
  return rows;
}

// --- The week's event.

void Ranks::storeEventScore(int64_t id, int64_t week, int64_t score) {
  database_.run("INSERT OR REPLACE INTO events VALUES (?, ?, ?)", id, week, score);
}

namespace {

// Returns the score of a bot in the week's event. The score grows during the week. At the end of the week the bot with
// the lowest id has passed the last goal, and the bot with the highest id has no points.
int64_t scoreOfBot(const GameTables& tables, int64_t id, WallTime now) {
  const int64_t week = rules::weekOf(now);
  const double passed = std::chrono::duration<double>(now - rules::beginningOfWeek(week)) / std::chrono::days(7);
  const double strength = static_cast<double>(BotPlayers::kAbove + BotPlayers::kCount - id) / BotPlayers::kCount;
  return static_cast<int64_t>(
      1.5 * WeekEvent::lastGoal(tables, WeekEvent::ofWeek(week)) * passed * strength * strength);
}

}  // namespace

JsonArray Ranks::eventList(int64_t player, WallTime now) {
  std::vector<PlayerScore> all;
  const std::string text =
      fmt::format("SELECT id, score FROM events JOIN cards USING (id) WHERE week = ?{} ORDER BY score DESC",
          sameServerCondition(player));
  for (ServiceDatabase::Query players(database_, text, rules::weekOf(now)); players.next();)
    all.push_back({players.number(1), players.number(0)});
  for (int64_t id = BotPlayers::kAbove + 1; id <= BotPlayers::kAbove + BotPlayers::kCount; ++id)
    if (const int64_t score = scoreOfBot(tables_, id, now); score > 0) all.push_back({score, id});
  const auto own = std::ranges::find(all, player, &PlayerScore::id);
  const PlayerScore standing = own == all.end() ? PlayerScore{} : *own;
  const auto above = std::ranges::count_if(all, [&](const PlayerScore& place) { return place.score > standing.score; });
  JsonArray rows = rowsOf(std::move(all));
  if (standing.score > 0 && !holds(rows, player)) {
    JsonObject row = cardOf(player);
    row[key::kPlaceInRanking] = above + 1;
    row[key::kScore] = standing.score;
    rows.push_back(std::move(row));
  }
  return rows;
}

}  // namespace Ostra
