#include "raids/DuelBattleScene.h"

#include "heroes/BuildingAddress.h"
#include "net/messages/Battles.h"
#include "scenes/GameSceneManager.h"

namespace Ostra {

void DuelBattleScene::onBattleOver(bool isWin, BattleEndStyle style) {
  CityAttackScene::onBattleOver(isWin, style);
  reportStars(battleState().BattleStar);
}

void DuelBattleScene::reportStars(int32_t stars) { BuildingAddress::townHall().send(C2S_BattleCityPvp_Result{stars}); }
void CityBattleScene::reportStars(int32_t stars) {
  BuildingAddress::townHall().send(C2S_UserBattle_Attack_Result{stars});
}

const MemberTable<DuelBattleScene, KvLib::GameSceneBase> kDuelBattleScene = {
    {"Instance", +[] { return KvLib::GameSceneManager::Instance().Cur<DuelBattleScene>(); }},
    Members<&DuelBattleScene::NowStarNum, &DuelBattleScene::TargetGetStarNum>{},
};
const MemberTable<CityBattleScene, DuelBattleScene> kCityBattleScene = {
    {"Instance", +[] { return KvLib::GameSceneManager::Instance().Cur<CityBattleScene>(); }},
    Members<&CityBattleScene::TargetMissionListID>{},
};

}  // namespace Ostra
