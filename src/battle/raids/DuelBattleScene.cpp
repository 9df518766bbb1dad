#include "raids/DuelBattleScene.h"

#include "heroes/BuildingAddress.h"
#include "net/messages/Battles.h"
#include "state/CityPropertyValueData.h"

namespace Ostra {

void DuelBattleScene::onBattleOver(bool isWin, BattleEndStyle style) {
  CityAttackScene::onBattleOver(isWin, style);
  tellStars(battleState().BattleStar);
}

namespace {

// Both kinds of duels are counted together.
template <class Result>
void endDuel(int32_t stars) {
  auto& counts = GameData::CityPropertyValueData::Instance();
  constexpr const char* kToday = CityPropertyValueType::DailyBattleCityPvpTimes;
  counts.SetIntValue(kToday, counts.GetIntValue(kToday) + 1);
  BuildingAddress::townHall().send(Result{stars});
}

}  // namespace

void DuelBattleScene::tellStars(int32_t stars) { endDuel<C2S_BattleCityPvp_Result>(stars); }
void CityBattleScene::tellStars(int32_t stars) { endDuel<C2S_UserBattle_Attack_Result>(stars); }

const Described<DuelBattleScene, KvLib::GameSceneBase> kDuelBattleScene =
    Members<&DuelBattleScene::NowStarNum, &DuelBattleScene::TargetGetStarNum>{};
const Described<CityBattleScene, DuelBattleScene> kCityBattleScene = Members<&CityBattleScene::TargetMissionListID>{};

}  // namespace Ostra
