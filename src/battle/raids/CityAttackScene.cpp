#include "raids/CityAttackScene.h"

#include "core/EventHelper.h"
#include "match/BattleData.h"
#include "match/BattleView.h"
#include "net/Messages.h"
#include "record/Recorder.h"

namespace Ostra {

using GameBattle::BattleData, GameBattle::BattleManager;

void CityAttackScene::init(const Value& objParam) {
  BattleScene::init(objParam);
  Recorder::Instance().InitRandomSeed(sceneParam->RandomSeed);
  loadCity();
}

void CityAttackScene::load() {
  BattleScene::load();
  onReply<Gains>("C2S_Add_Push", {this, &CityAttackScene::handleGains});
  battleView().UpdateViewState(BattleView::State::Init);
  ShowSceneUI({this, &CityAttackScene::begin});
}

// Everything is there: the player looks at the city.
void CityAttackScene::begin() {
  GameBattle::BattleAttackerItem& attacker = *BattleData::Instance().Attacker;
  attacker.InitAllHeroBattleState();
  attacker.SortBattleHeroList();
  SetBattleShowTime(sceneParam->MaxSearchTime);
  battleView().UpdateViewState(BattleView::State::SearchEnemy);
  BattleManager::Instance().BattleStart();
}

// What the client saw. Some services answer with what it really brought.
void CityAttackScene::onBattleOver(bool, BattleEndStyle) {
  constexpr int32_t kByALaw = 1, kPlain = 2;
  const GameBattle::BattleDefenderItem& defender = *BattleData::Instance().Defender;
  result.PlunderGoldNum = defender.MaxPlunderCoin - battleState().PlunderGold;
  result.PlunderFoodNum = defender.MaxPlunderFood - battleState().PlunderFood;
  result.PlunderHonorNum = std::abs(CaculateHonor());
  result.IsHaveBuff = std::ranges::count(defender.lawBuffListIDs, "Buff_Feat_law_2_31") > 0 ? kByALaw : kPlain;
}

// Whatever comes once the battle is over, it has brought.
void CityAttackScene::handleGains(const Gains& told) {
  if (!battleState().isBattleOver) return;
  gains.insert(gains.end(), told.data.begin(), told.data.end());
  EventHelper::Do(OnResult);
}

}  // namespace Ostra
