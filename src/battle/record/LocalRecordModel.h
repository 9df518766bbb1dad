#pragma once

#include <optional>
#include <string>
#include <vector>

namespace Ostra {

class HeroData;

// A hero in a list of raids or reports.
struct LocalRecordHero {
  std::string HeroCodeName;
  int32_t HeroStar = 0, HeroLevel = 0, HeroTupoLevel = 0;
};

// An entry in the list of the player's own raids, with the opponent and the result.
struct LocalRecordModel {
  LocalRecordModel() = default;
  explicit LocalRecordModel(int64_t reportTime);  // describes the current battle
  static std::vector<LocalRecordModel> all();     // the raids that are stored on this device, latest first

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
