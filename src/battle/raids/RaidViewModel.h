#pragma once

#include <string>
#include <vector>

#include "record/LocalRecordModel.h"
#include "state/BattleHooks.h"
#include "viewmodels/Offer.h"

// What screens show of raids: their result, ways to surprise an opponent, and reports.
namespace Ostra {

struct RaidOutcome {
  int32_t stars = 0;
  std::string opponent;
  std::vector<CostLine> gains;
  std::string facts;       // "城市摧毁60%，击败3名英雄"
  std::string hint;        // what became of the rest, when the stores are full
  bool isOfHeroes = true;  // else the player fought with tactics alone, or with soldiers whom he was lent
  bool isDefence = false;  // the replay of an attack on his own city
  bool isWhole = true;     // else he left the replay: what the heroes did after that isn't known
  int32_t defenders = 0;   // heroes on the other side
  BattleModeType mode = BattleModeType::PVE;
};

struct RaidReport {
  bool isSuffered = false;  // by the player's own city; else he attacked
  bool canRevenge = false;
  std::string noReplay;  // why it can't be shown again; empty: it can
  int64_t player = 0;    // the other one
  std::vector<LocalRecordHero> heroes;
  std::string mark;  // under which it is replayed: Raids::Watch for what was suffered, else Raids::Replay
  int64_t reportTime = 0;
  std::string name, head, time, facts;
  int32_t level = 0, stars = 0;
  bool isWin = false;  // for the player
  std::vector<CostLine> gains;
};

struct RaidViewModel {
  static RaidOutcome outcome();  // of the battle that has just ended, or was shown again

  static std::string retreat();  // asks whether the player wants to leave, and says what that brings

  static Offer search();                  // for an opponent. It costs only to look for another one
  static std::vector<Offer> surprises();  // items for it, each with its chance
  static void surprise(const std::string& item);

  static std::vector<RaidReport> reports();  // the last one first
  static bool hasReports();
};

}  // namespace Ostra
