#include <algorithm>
#include <limits>

#include "Cities.h"
#include "tables/MatchTableItem.h"

// Finds opponents for a player, changes their cities, and stores messages for other players.
namespace Ostra {

int64_t Cities::findOpponent(City& city, const std::vector<int64_t>& met, int32_t direction) {
  const int32_t honour = city.honour(), hall = city.hallLevel();
  const HonourRange section = sectionBeside(honour, direction);
  std::vector<int64_t> candidates;
  const auto add = [&](int64_t id) {
    if (id != city.id && std::ranges::find(met, id) == met.end()) candidates.push_back(id);
  };
  std::ranges::for_each(playersNear(city, section), add);
  const auto addBots = [&](int32_t from, int32_t to, const HonourRange& honour) {
    for (int64_t id = BotPlayers::kAbove + 1; id <= BotPlayers::kAbove + BotPlayers::kCount; ++id)
      if (const int32_t botHall = BotPlayers::hallOf(id); botHall >= from && botHall <= to &&
                                                          BotPlayers::honourOf(id) >= honour.from &&
                                                          BotPlayers::honourOf(id) < honour.to)
        add(id);
  };
  // If there is no other player, a beginner usually gets a bot with a lower town hall, until a victory brings honour.
  const bool isBeginner = honour == 0;
  if (candidates.empty()) addBots(std::max(hall - 1, 1), isBeginner ? std::max(hall - 1, 1) : hall + 1, section);
  const int32_t beside = std::clamp(hall + direction, 1, 10);
  // If no bot with a suitable town hall is in the range of honour, takes a bot with any honour.
  if (candidates.empty()) addBots(beside, beside, sectionBeside(0, 0));
  if (candidates.empty()) return 0;
  return candidates[static_cast<size_t>(city.randomNumbers().whole(0, static_cast<int32_t>(candidates.size())))];
}

Cities::HonourRange Cities::sectionBeside(int32_t honour, int32_t direction) const {
  constexpr int64_t kEnd = std::numeric_limits<int32_t>::max();
  if (direction == 0) return {0, kEnd};
  const auto sections = tables_.get<MatchTableItem>();
  if (sections.empty()) return {0, kEnd};
  int32_t own = 0;
  for (const MatchTableItem& section : sections) own += section.Cup_min <= honour;
  const int32_t wanted = std::clamp(own - 1 + direction, 0, static_cast<int32_t>(sections.size()) - 1);
  const auto row = sections.begin() + wanted;
  return {row->Cup_min, row + 1 == sections.end() ? kEnd : (row + 1)->Cup_min};
}

// Returns the ids of the players in this range that are closest to the player in honour. They are on the same server,
// have no shield, and a town hall of about the same level. The player can be among them. Reads no cities, to be fast.
std::vector<int64_t> Cities::playersNear(City& city, const HonourRange& section) const {
  constexpr const char* kAbove =
      "SELECT id FROM players WHERE hall = ?1 AND honour >= ?2 AND honour < ?3 AND shield < ?4 AND id % ?5 = ?6 "
      "AND EXISTS (SELECT 1 FROM cities WHERE user = id / ?5 AND server = ?6) ORDER BY honour LIMIT 10";
  constexpr const char* kBelow =
      "SELECT id FROM players WHERE hall = ?1 AND honour < ?2 AND honour >= ?3 AND shield < ?4 AND id % ?5 = ?6 "
      "AND EXISTS (SELECT 1 FROM cities WHERE user = id / ?5 AND server = ?6) ORDER BY honour DESC LIMIT 10";
  const int64_t honour = std::clamp<int64_t>(city.honour(), section.from, section.to);
  std::vector<int64_t> near;
  for (int64_t hall = city.hallLevel() - 1; hall <= city.hallLevel() + 1; ++hall)
    for (const auto& [text, end] : {std::pair(kAbove, section.to), std::pair(kBelow, section.from)})
      for (ServiceDatabase::Query found(
               database_, text, hall, honour, end, toMs(city.now), PlayerId::kServers, PlayerId::of(city.id).server);
          found.next();)
        near.push_back(found.number(0));
  return near;
}

StoredCity Cities::cityOf(int64_t id) const {
  if (BotPlayers::isBot(id)) return botPlayers_.city(id);
  if (!has(Player::of(id))) throw Refusal("Player {} doesn't exist", id);
  StoredCity city = get(Player::of(id));
  bringUpToDate(city);
  return city;
}

void Cities::visit(City& visitor, int64_t id, const std::function<void(City&)>& work) {
  StoredCity stored = cityOf(id);
  stored.followClock(visitor.now);
  // The city's owner didn't send the visitor's request, so messages about costs and gains name the attack instead.
  const City::Request attack{.message = "S2C_City_Attacked", .time = visitor.now};
  City city(*this, visitor.tables, stored, attack, id);
  work(city);
  if (BotPlayers::isBot(id)) return;
  set(Player::of(id), stored);
  for (const Json& message : city.takeReplies()) addMessage(id, message);
}

void Cities::addMessage(int64_t id, const Json& message) {
  database_.run("INSERT INTO news VALUES (?, ?, ?)", id, textIn(message, key::kMessageType), writeJson(message));
}

void Cities::forgetCostsAndGains(int64_t id) {
  database_.run("DELETE FROM news WHERE player = ? AND type IN ('C2S_Cost_Push', 'C2S_Add_Push')", id);
}

// Merges the messages about attacks into one message with the total loot, because the client shows only the newest
// message. If there were several attacks while the player was away, the client has already got a report of each, with
// the city.
static void joinAttacks(JsonArray& news) {
  const auto isAttack = [](const Json& message) { return textIn(message, key::kMessageType) == "S2C_City_Attacked"; };
  JsonObject all;
  int32_t gold = 0, food = 0;
  for (const Json& message : news)
    if (isAttack(message)) {
      all = message.as_object();
      gold = rules::changed(gold, number(all[key::kData], key::kLostGold));
      food = rules::changed(food, number(all[key::kData], key::kLostFood));
    }
  if (all.empty()) return;
  JsonObject& data = all[key::kData].as_object();
  data[key::kLostGold] = gold;
  data[key::kLostFood] = food;
  eraseIf(news, isAttack);
  news.push_back(std::move(all));
}

JsonArray Cities::takeMessages(const Player& player) {
  JsonArray news;
  for (ServiceDatabase::Query stored(
           database_, "SELECT message FROM news WHERE player = ? ORDER BY rowid", player.longId());
      stored.next();)
    news.push_back(parseJson(stored.text(0), "a stored message for a player"));
  if (!news.empty()) database_.run("DELETE FROM news WHERE player = ?", player.longId());
  joinAttacks(news);
  return news;
}

}  // namespace Ostra
