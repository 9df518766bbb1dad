#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "values/Json.h"
#include "world/Clock.h"

namespace Ostra {

constexpr int32_t kUntried = 0, kSurprised = 1, kSeen = 2;  // how it went to surprise him

struct EnemyCounts {  // how many can fall in a raid
  int32_t buildings = 0, heroes = 0, soldiers = 0;
  friend bool operator==(const EnemyCounts&, const EnemyCounts&) = default;
};

// Whom a search for opponents found, until the raid begins or the player comes home.
struct FoundOpponent {
  int64_t id = 0;  // 0: nobody
  WallTime time;
  int32_t gold = 0, food = 0;  // that lie open there
  std::optional<int32_t> surprise = kUntried;
  std::string report;  // of the raid that is avenged; empty: none is
  EnemyCounts foes;
  friend bool operator==(const FoundOpponent&, const FoundOpponent&) = default;
};

struct OpenBattle {
  std::string mode;    // empty: there is none
  std::string target;  // the stage, or whom he fights
  WallTime begun;
  Json price = JsonArray();         // [[catalog, type, num], ...]: he gets it back if he only looks
  std::string tries;                // what counts them
  int32_t honour = 0;               // lost with it
  int32_t level = 0;                // his, when he paid
  int32_t gold = 0, food = 0;       // what the opponent holds
  std::optional<int32_t> surprise;  // none: nobody can be surprised there
  friend bool operator==(const OpenBattle&, const OpenBattle&) = default;
};

// What the service keeps of a player and the client isn't told.
struct ServerOnlyData {
  WallTime time;                // of his last request that changed something
  int64_t day = 0, week = 0;    // that have begun for him
  std::optional<int64_t> seed;  // of his luck
  bool isForeseen = false;      // a test has the same luck in each run

  OpenBattle battle;
  FoundOpponent met;
  std::optional<int64_t> lastMet;  // he isn't found twice in a row
  int32_t searches = 0;            // now and then one finds a level in place of a player
  std::optional<int64_t> raid;     // the number of its replay; none when nobody will watch it
  bool isSurprise = false;         // the raid that is on
  bool isTooLate = false;          // it began long after the look at the city, and takes nothing
  EnemyCounts foes;                // in it
  int32_t raidsWon = 0;
  std::map<std::string, int32_t> duelStars;  // the most that he won today, by opponent
  int32_t highestFloor = 0;                  // of the tower, ever
  std::vector<std::string> charged;          // what he has paid money for, by its row
  friend bool operator==(const ServerOnlyData&, const ServerOnlyData&) = default;
};

}  // namespace Ostra
