#pragma once

#include <map>

#include "BotPlayers.h"
#include "City.h"
#include "Store.h"

namespace Ostra {

class Cities;

// Rankings of players and bots by honour, combat power and experience.
class Ranks {
public:
  enum Score { kHonour, kCombatPower, kExperience };

  Ranks(Cities& cities, const GameTables& tables, Store& store) : cities_(cities), tables_(tables), store_(store) {}

  void keep(City& city);                     // stores the data that other players see: name, heroes and scores
  JsonObject cardOf(int64_t id);             // the player's data as stored by keep(), or the data of a bot
  JsonObject rowOf(int64_t id, Score by);    // the card with "rank" and "score"
  JsonArray list(Score by, int64_t player);  // the best 100 on the player's server, and the player

  void keepEvent(int64_t id, int64_t week, int64_t score);
  JsonArray eventList(int64_t player, WallTime now);  // the best players in this week's event, and the player

private:
  struct Place {
    int64_t score, id;
  };
  JsonArray rowsOf(std::vector<Place> best);
  int64_t scoreOf(int64_t id, Score by);
  bool isFirst(int64_t id, Score by, int64_t score);  // true: the highest score on the player's server
  int64_t botsAbove(int64_t score, Score by);

  Cities& cities_;
  const GameTables& tables_;
  Store& store_;
  std::map<int64_t, JsonObject> botPlayers_;  // their cards; they never change
};

}  // namespace Ostra
