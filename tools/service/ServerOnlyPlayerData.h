#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "values/Json.h"
#include "world/FrameClock.h"

namespace Ostra {

// States of a surprise attack: not tried yet, successful, noticed by the defender.
constexpr int32_t kUntried = 0, kSurprised = 1, kSeen = 2;

struct MaximumDefenderLosses {  // the most buildings, heroes and soldiers that the defender can lose in a raid
  int32_t buildings = 0, heroes = 0, soldiers = 0;
  friend bool operator==(const MaximumDefenderLosses&, const MaximumDefenderLosses&) = default;
};

// The opponent from a search or for a revenge. It is kept until the player finds another opponent, begins a battle or
// returns home.
struct FoundOpponent {
  int64_t id = 0;  // 0: there is no opponent
  WallTime time;
  int32_t gold = 0, food = 0;                  // the loot that the player can take
  std::optional<int32_t> surprise = kUntried;  // state of a surprise attack, such as kUntried
  std::string report;                          // id of the report for which the player takes revenge; empty: none
  std::optional<int64_t> raid;  // id of the replay of a raid on this opponent; none: the opponent is a bot
  WallTime shieldEnd;           // the end of the opponent's last shield; a revenge is possible even against a shield
  MaximumDefenderLosses foes;
  friend bool operator==(const FoundOpponent&, const FoundOpponent&) = default;
};

// The battle that the player has begun and not finished yet.
struct UnfinishedBattle {
  std::string mode;    // empty: there is no battle
  std::string target;  // id of the stage or the opponent
  WallTime begun;
  Json price = JsonArray();         // what the player paid for the battle: [[catalog, type, num], ...]
  std::string tries;                // name of the counter of today's attempts: see triesOf; empty: not counted
  int32_t honour = 0;               // honour that the player loses at a defeat
  int32_t level = 0;                // the player's level before the battle; a refund restores it
  int32_t gold = 0, food = 0;       // the loot that the player can take
  std::optional<int32_t> surprise;  // state of a surprise attack, such as kUntried; none: it isn't possible now
  bool isOfLastWeek = false;        // counts as a battle of last week: see beginAtClosedStage
  friend bool operator==(const UnfinishedBattle&, const UnfinishedBattle&) = default;
};

struct RaidLoss {  // what recent raids on the player have taken, without what the player has spent nevertheless
  WallTime time;
  int32_t gold = 0, food = 0, honour = 0;
  friend bool operator==(const RaidLoss&, const RaidLoss&) = default;
};

// Data of a player that is stored apart from the data for the client. Answers contain only a few of these values, such
// as highestFloor.
struct ServerOnlyPlayerData {
  WallTime time;                // time of the player's last request that changed the city
  int64_t day = 0, week = 0;    // number of the day and the week in which counters were last reset
  std::optional<int64_t> seed;  // seed of the next random numbers; none: there were none yet
  bool isForeseen = false;      // for tests: all random numbers follow from `seed`

  UnfinishedBattle battle;
  FoundOpponent met;
  std::optional<int64_t> lastMet;  // the last opponent of a search or of a revenge; the next search skips it
  int32_t searches = 0;            // number of paid searches; some find a camp instead of a player
  std::optional<int64_t> raid;     // id of the replay of the current raid; none: the raid has no replay
  bool isSurprise = false;         // the current raid is a successful surprise attack
  bool isTooLate = false;          // the current raid began too long after the search: players lose no loot
  WallTime shieldEnd;              // the end of the last shield that the defender had before the current raid
  MaximumDefenderLosses foes;  // the most buildings, heroes and soldiers that the defender can lose in the current raid
  int32_t raidsWon = 0;
  RaidLoss lost;
  std::map<std::string, int32_t> duelStars;  // the most stars won today, by opponent
  int32_t highestFloor = 0;                  // the highest floor of the tower ever passed
  std::vector<std::string> charged;          // ids of the rows in the table pay that the player has bought
  std::vector<std::string> closedStages;     // stages that have closed without a battle: see beginAtClosedStage
  // What the player owns, but the tables don't have any more, by the name of its list: see RemovedRows.h.
  std::map<std::string, Json> withoutRow;
  friend bool operator==(const ServerOnlyPlayerData&, const ServerOnlyPlayerData&) = default;
};

}  // namespace Ostra
