#pragma once

#include <string>
#include <vector>

#include "record/LocalRecordModel.h"
#include "state/BattleHooks.h"
#include "viewmodels/Offer.h"

// Results of raids, surprise attacks, the search for opponents and reports, as data for screens.
namespace Ostra {

// The result of a battle or replay.
struct RaidOutcome {
  int32_t stars = 0;
  std::string opponent;
  std::vector<CostLine> gains;
  std::string facts;       // such as "城市摧毁60%，击败3名英雄"
  std::string hint;        // additional text, such as a warning that the stores were full
  bool isOfHeroes = true;  // false: the player had only tactics or lent soldiers
  bool isDefence = false;  // the replay of an attack on the player's city
  bool isWhole = true;     // false: the player left the replay early, so the statistics of the heroes are incomplete
  int32_t defenders = 0;   // number of heroes that defended the city
  BattleModeType mode = BattleModeType::PVE;
};

// An entry in the list of attacks by the player and on the player.
struct RaidReport {
  bool isSuffered = false;  // true: the player was attacked
  bool canRevenge = false;
  std::string noReplay;  // why there is no replay; empty: there is one
  int64_t player = 0;    // id of the opponent
  std::vector<LocalRecordHero> heroes;
  std::string mark;  // id of the replay: pass it to Raids::Watch if `isSuffered`, else to Raids::Replay
  int64_t reportTime = 0;
  std::string name, head, time, facts;
  int32_t level = 0, stars = 0;
  bool isWin = false;  // from the player's point of view
  std::vector<CostLine> gains;
};

struct RaidViewModel {
  static RaidOutcome outcome();  // of the battle or replay that has just ended

  static std::string retreat();  // text that asks whether to leave the battle, with the result of leaving

  static Offer search();                  // the search for an opponent; the price is for searching again
  static std::vector<Offer> surprises();  // items for a surprise attack, with their probability of success
  static void surprise(const std::string& item);

  static std::vector<RaidReport> reports();  // latest first
  static bool hasReports();
};

}  // namespace Ostra
