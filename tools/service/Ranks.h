#pragma once

#include <map>

#include "BotPlayers.h"
#include "City.h"
#include "ServiceDatabase.h"

namespace Ostra {

class Cities;

// Rankings of players and bots by honour, combat power, experience, and points in the week's event.
class Ranks {
public:
  enum Score { kHonour, kCombatPower, kExperience };

  Ranks(Cities& cities, const GameTables& tables, ServiceDatabase& database)
      : cities_(cities), tables_(tables), database_(database) {}

  // Stores the data that other players see: name, heroes and scores. If the player has become the first of a ranking,
  // all online players of the server get a message.
  void update(City& city);
  JsonObject cardOf(int64_t id);             // returns the data that other players see, such as name and heroes
  JsonObject rowOf(int64_t id, Score by);    // returns an entry of a ranking, with the player's rank and score
  JsonArray list(Score by, int64_t player);  // returns the best 100 on the player's server, and the player

  void storeEventScore(int64_t id, int64_t week, int64_t score);
  // Returns the best 100 in this week's event, and the player, if they have points.
  JsonArray eventList(int64_t player, WallTime now);

private:
  struct PlayerScore {
    int64_t score, id;
  };
  JsonArray rowsOf(std::vector<PlayerScore> best);
  int64_t scoreOf(int64_t id, Score by);
  // True: neither another player on the server nor the bot with the lowest id has as much or more.
  bool isFirst(int64_t id, Score by, int64_t score);
  int64_t botsAbove(int64_t score, Score by);

  Cities& cities_;
  const GameTables& tables_;
  ServiceDatabase& database_;
  std::map<int64_t, JsonObject> botPlayers_;  // the data of bots that other players see, by id; it never changes
};

}  // namespace Ostra
