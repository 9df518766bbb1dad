#pragma once

#include <optional>
#include <string>
#include <vector>

namespace Ostra {

class HeroData;

struct LocalRecordHero {
  std::string HeroCodeName;
  int32_t HeroStar = 0, HeroLevel = 0, HeroTupoLevel = 0;
};

// A raid in the list of reports: against whom, and what it brought.
struct LocalRecordModel {
  LocalRecordModel() = default;
  explicit LocalRecordModel(int64_t reportTime);  // the present battle
  static std::vector<LocalRecordModel> all();     // that are kept on this device, the last one first

  std::string clanName;
  int64_t ReportTime = 0;
  std::string TargetName;
  std::optional<std::string> TargetLegion;
  std::string Title, ActivityTitle, Head, UserID;
  int32_t TargetLevel = 0, TargetHonor = 0;
  std::vector<LocalRecordHero> TargetHeroList;
  int32_t GetGold = 0, GetFood = 0;
  bool IsHaveGateBattle = false, IsSneakWin = false;
  int32_t GateStar = 0, GateHonor = 0;
  bool IsHaveIncityBattle = false;
  int32_t IncityDestory = 0, IncityStar = 0;
  bool IsWin = false;
  int32_t IncityHonor = 0, IsHaveHonorBuff = 0;
};

}  // namespace Ostra
