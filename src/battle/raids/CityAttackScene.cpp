#include "raids/CityAttackScene.h"

#include "assets/SoundManager.h"
#include "core/EventHelper.h"
#include "core/KvEventManager.h"
#include "heroes/LineupHelper.h"
#include "match/BattleData.h"
#include "match/BattleScreenHooks.h"
#include "net/Messages.h"
#include "record/Recorder.h"
#include "state/PlayerData.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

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
  onReply<Gains>("C2S_Cost_Push", {this, &CityAttackScene::handleCosts});
  onReply<ServerJsonPackage>("C2S_Sneak_Raid", {this, &CityAttackScene::OnSneakHandler});
  battleScreen().UpdateViewState(BattleScreenHooks::State::Init);
  ShowSceneUI({this, &CityAttackScene::begin});
}

// Starts the time in which the player can view the city.
void CityAttackScene::begin() {
  GameBattle::BattleAttackerItem& attacker = *BattleData::Instance().Attacker;
  attacker.InitAllHeroBattleState();
  attacker.SortBattleHeroList();
  resourcesBefore = {player().gold(), player().food()};
  SetBattleShowTime(sceneParam->MaxSearchTime);
  battleScreen().UpdateViewState(BattleScreenHooks::State::SearchEnemy);
  BattleManager::Instance().BattleStart();
}

void CityAttackScene::OnSneakHandler(const ServerJsonPackage& reply) {
  const bool worked = jsonText(reply.Data()) == "1";
  BattleManager& manager = BattleManager::Instance();
  TimePause = false;
  manager.isSneaked = true;
  KvEventManager::Inst().CallEvent("BattleScene.Sneaked");
  if (worked) manager.EnterMode = GameBattle::EnterMode::SurpriseAttack;
  SneakAttackType = Recorder::Instance().BattleState = worked ? 1 : 2;
  SoundManager::Instance().PlaySound(
      AssetType::Sound, worked ? "SOUND_EFFECT_BATTLE_ASSAULT_WIN" : "SOUND_EFFECT_BATTLE_ASSAULT_FAIL");
  battleScreen().UpdateViewState(BattleScreenHooks::State::Create);
  screens().Show("Panel_SneakView");
}

// Calculates the result from the battle. In some kinds of battle, the service sends the actual result later.
void CityAttackScene::onBattleOver(bool, BattleEndStyle) {
  constexpr int32_t kByALaw = 1, kPlain = 2;
  const GameBattle::BattleDefenderItem& defender = *BattleData::Instance().Defender;
  result.PlunderGoldNum = defender.MaxPlunderCoin - battleState().PlunderGold;
  result.PlunderFoodNum = defender.MaxPlunderFood - battleState().PlunderFood;
  result.PlunderHonorNum = std::abs(CaculateHonor());
  result.IsHaveBuff = std::ranges::count(defender.lawBuffListIDs, "Buff_Feat_law_2_31") > 0 ? kByALaw : kPlain;
}

void CityAttackScene::applyMasteryExperience() {
  for (const auto& hero : LineupHelper::GetHeroDataList(BattleLineupType::Attack))
    masteryGains[hero->GUID] = HeroHelper::Learn(*hero, result.HeroMasteryExp);
}

namespace {

// Returns false if the gains or costs come from a raid on the player's city, which may end at the same time.
bool isFromThisBattle(const ServerDataSynchronize::ReqPushVO& received) {
  return battleState().isBattleOver && received.mgsId != "S2C_City_Attacked";
}

}  // namespace

// Shows the rewards of the battle on the result screen. The service sends these rewards after the battle.
void CityAttackScene::handleGains(const Gains& received) {
  if (!isFromThisBattle(received)) return;
  gains.insert(gains.end(), received.data.begin(), received.data.end());
  EventHelper::Do(OnResult);
}

// Shows on the result screen how much honour the player has lost. Other costs aren't shown there.
void CityAttackScene::handleCosts(const Gains& received) {
  if (!isFromThisBattle(received)) return;
  for (ServerDataSynchronize::ReqVO cost : received.data) {
    if (cost.catalog != "Honor") continue;
    cost.num = -cost.num;
    gains.push_back(std::move(cost));
    EventHelper::Do(OnResult);
  }
}

}  // namespace Ostra
