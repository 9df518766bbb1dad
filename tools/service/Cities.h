#pragma once

#include <functional>

#include "BotPlayers.h"
#include "City.h"
#include "PlayerId.h"
#include "PurchaseOrders.h"
#include "RankingLadder.h"
#include "Ranks.h"
#include "Replays.h"
#include "ServiceDatabase.h"

namespace Ostra {

struct BotRaid;

struct Announcement {  // a text for the news banner of all online players of a server
  int64_t server;
  std::string text;
};

// The cities of all players, one database row each. Changes are saved before the client gets the answer.
class Cities {
public:
  using Player = PlayerId;

  Cities(const GameTables& tables, Json newCity, ServiceDatabase& database);

  // Answers a request. If the request isn't allowed, throws a Refusal and leaves the city unchanged.
  JsonArray answer(const Player& player, const City::Request& request);
  JsonArray takeMessages(const Player& player);  // returns and removes the messages that wait for the player
  void addMessage(int64_t id, const Json& message);
  void forgetCostsAndGains(int64_t id);  // removes waiting messages about costs and gains

  bool has(const Player& player) const;
  JsonObject get(const Player& player) const;  // returns the stored city; a new city if the player has none yet
  void set(const Player& player, const StoredCity& city) { set(player, city, city.text()); }
  // Overwrites members of the player's city with those of `more`. The buildings and decorations in "instances" are
  // merged: if the city has one with the same instanceId, it is changed. Otherwise a new one is added, and gets an id
  // if it has none.
  void change(const Player& player, const JsonObject& more);

  // Fits the city to the current version, because the player may be absent since an older one: see completeCity().
  void bringUpToDate(StoredCity& city) const;

  // --- Other players and bots, by their long ids: see PlayerId.

  // Returns the id of an opponent: a player if possible, else a bot; 0: there is none. The opponent has no shield,
  // isn't in `met`, and its town hall is at most one level higher or lower. `direction` selects a range of honour from
  // the table Match. 0: any honour; 1: the range above the player's; -1: the range below it. If there is no such range,
  // uses the player's own. If the range has no suitable opponent, returns a bot with any honour.
  int64_t findOpponent(City& city, const std::vector<int64_t>& met, int32_t direction);
  // Returns the city of a player or a bot; throws a Refusal if there is no such player.
  StoredCity cityOf(int64_t id) const;
  // Calls `work` with the city of another player. Changes to the city are stored, and its owner gets messages about
  // them. Changes to a bot's city are discarded.
  void visit(City& visitor, int64_t id, const std::function<void(City&)>& work);

  // Returns a ladder of the player's server. `number`: 0: the ladder of the arena; else the number of a week, for the
  // ladder of the drill in that week.
  RankingLadder ladder(int64_t player, int64_t number) const {
    return RankingLadder(database_, (PlayerId::of(player).server - 1) * PlayerId::kServers + number);
  }
  const GameTables& tables() const { return tables_; }
  std::vector<Announcement> announcements;  // texts for the news banner that the current request has caused
  // Starts a bot's raid on a player after a long absence; empty: bots don't raid.
  std::function<void(const BotRaid&)> simulateRaid;
  Ranks ranks;
  Replays replays;
  PurchaseOrders orders;

private:
  struct HonourRange {  // a range of honour from `from` to just below `to`
    int64_t from, to;
  };
  void set(const Player& player, const StoredCity& city, std::string_view text);
  // Returns the stored city as JSON; if the player has none yet, a new city.
  std::string textOf(const Player& player) const;
  HonourRange sectionBeside(int32_t honour, int32_t direction) const;
  std::vector<int64_t> playersNear(City& city, const HonourRange& section) const;

  const GameTables& tables_;
  const Json newCity_;
  const BotPlayers botPlayers_;
  ServiceDatabase& database_;
};

}  // namespace Ostra
