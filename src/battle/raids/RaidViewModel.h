#pragma once

#include <string>
#include <vector>

#include "record/LocalRecordModel.h"
#include "state/BattleHooks.h"
#include "viewmodels/Offer.h"

// Data for the screens that show results of raids, surprise attacks, the search for opponents, and reports.
namespace Ostra {

// The result of a battle or replay.
struct RaidOutcome {
  int32_t stars = 0;
  std::string opponent;
  std::vector<CostLine> gains;
  std::string facts;       // a short summary, such as "摧毁60%，击败3名守将"
  std::string hint;        // additional text, such as a warning that the storage buildings were full
  bool isOfHeroes = true;  // false: the player fought only with tactics or lent soldiers
  bool isDefence = false;  // the replay of an attack on the player's city
  bool isWhole = true;     // false: the player left the replay early, so the statistics of the heroes are incomplete
  int32_t defenders = 0;   // number of heroes that defended the city
  BattleModeType mode = BattleModeType::PVE;
};

// An entry in the list of the latest raids, by the player or on the player.
struct RaidReport {
  bool isSuffered = false;  // true: a raid on the player; false: a raid by the player
  bool canRevenge = false;
  std::string noReplay;  // says why there is no replay; empty: there is a replay
  int64_t player = 0;    // id of the opponent
  std::vector<LocalRecordHero> heroes;
  std::string mark;  // id of the raid: pass it to Raids::Watch if `isSuffered` is true, else to Raids::Replay
  int64_t reportTime = 0;
  std::string name, head, time, facts;
  int32_t level = 0, stars = 0;
  bool isWin = false;  // from the player's point of view
  std::vector<CostLine> gains;
};

struct RaidViewModel {
  static RaidOutcome outcome();  // result of the battle or replay that has just ended

  static Offer search();  // data for the search for an opponent, with the price of each further opponent
  // Items with which the player can try a surprise attack, with their chances of success.
  static std::vector<Offer> surprises();
  static void surprise(const std::string& item);

  static std::vector<RaidReport> reports();  // latest first
  static bool hasReports();
};

}  // namespace Ostra
