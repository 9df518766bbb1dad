#include "record/LocalRecordModel.h"

#include "heroes/HeroData.h"
#include "match/BattleData.h"
#include "record/Recorder.h"

namespace Ostra {

LocalRecordModel::LocalRecordModel(int64_t reportTime) : ReportTime(reportTime) {
  const GameBattle::BattleDefenderItem& defender = *GameBattle::BattleData::Instance().Defender;
  const GameBattle::DefenderPlayerDataItem& player = defender.PlayerData;
  clanName = player.clanName;
  TargetName = player.name;
  Title = player.title;
  ActivityTitle = player.activityTitle;
  Head = player.head;
  UserID = std::to_string(player.userId);
  TargetLevel = player.level;
  TargetHonor = player.honorScore;
  const auto outside = defender.GetOutCastleHeroList();
  for (const auto& heroes : {outside, defender.GetCastleHeroList()})
    for (const auto& hero : heroes) TargetHeroList.push_back({hero->ListID, hero->Star, hero->Level, hero->tupoCount});

  const CityFightResult& result = Recorder::Instance().cityResult;
  GetGold = result.PlunderGold;
  GetFood = result.PlunderFood;
  IsHaveGateBattle = !outside.empty();
  IsSneakWin = Recorder::Instance().BattleState == 1;
  GateStar = IncityStar = result.CityStars;
  IsHaveIncityBattle = true;  // a raid takes place in the city, not outside the gate
  IncityDestory = result.BuildingDestoryPercent;
  IsWin = result.CityStars > 0;
  IncityHonor = defender.CityHonor(result.CityStars);
  IsHaveHonorBuff = result.IsHaveHonorBuff;
}

const MemberTable<LocalRecordHero> kLocalRecordHero = Members<&LocalRecordHero::HeroCodeName,
    &LocalRecordHero::HeroStar, &LocalRecordHero::HeroLevel, &LocalRecordHero::HeroTupoLevel>{};

const MemberTable<LocalRecordModel> kLocalRecordModel = Members<&LocalRecordModel::clanName,
    &LocalRecordModel::ReportTime, &LocalRecordModel::TargetName, &LocalRecordModel::TargetLegion,
    &LocalRecordModel::Title, &LocalRecordModel::ActivityTitle, &LocalRecordModel::Head, &LocalRecordModel::UserID,
    &LocalRecordModel::TargetLevel, &LocalRecordModel::TargetHonor, &LocalRecordModel::TargetHeroList,
    &LocalRecordModel::GetGold, &LocalRecordModel::GetFood, &LocalRecordModel::IsHaveGateBattle,
    &LocalRecordModel::IsSneakWin, &LocalRecordModel::GateStar, &LocalRecordModel::GateHonor,
    &LocalRecordModel::IsHaveIncityBattle, &LocalRecordModel::IncityDestory, &LocalRecordModel::IncityStar,
    &LocalRecordModel::IsWin, &LocalRecordModel::IncityHonor, &LocalRecordModel::IsHaveHonorBuff>{};

}  // namespace Ostra
