#pragma once

#include <string>
#include <vector>

#include "record/LocalRecordModel.h"
#include "values/Json.h"
#include "values/OrderedMap.h"

namespace Ostra {

// The service's report of an attack on the player's city.
struct BattleReportModel {
  enum class ReportTypeEnum : int32_t { Plunder, Pvp };
  // REVENGER_TRUE: the player can take revenge. REVENGER_FALSE: they can't. REVENGER_ED: they already have.
  static constexpr int32_t REVENGER_TRUE = 0, REVENGER_FALSE = 1, REVENGER_ED = 2;

  BattleReportModel() = default;
  explicit BattleReportModel(const Json& report);
  static OrderedMap<int64_t, BattleReportModel>& DefenceBattleReports();  // the reports by their ReportTime

  ReportTypeEnum reportType = ReportTypeEnum::Plunder;
  int64_t ReportTime = 0;
  std::string ReportGetID;  // id of the report and its replay on the service
  int64_t TargetUserId = 0;
  std::string TargetName, Title, ActivityTitle, Head, ClanName;
  int32_t TargetLevel = 0, TargetHonor = 0;
  std::vector<LocalRecordHero> TargetHeroList;
  int32_t GetGold = 0, GetFood = 0;  // plundered by the attacker
  // The following results are from the attacker's point of view.
  bool IsSneakWin = false, IsHaveGateBattle = false, IsHaveIncityBattle = false, IsWin = false;
  int32_t GateStar = 0, GateHonor = 0, IncityDestory = 0, IncityStar = 0;
  int32_t IncityHonor = 0;  // honour that the defender has lost; below 0: honour that the defender has won
  int32_t revenge = 0, replayVersion = 0;
};

}  // namespace Ostra
