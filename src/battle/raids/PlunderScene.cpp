#include "raids/PlunderScene.h"

#include "assets/SoundManager.h"
#include "camera/CameraShots.h"
#include "core/EventHelper.h"
#include "field/OpponentCity.h"
#include "ground/GameSceneHelper.h"
#include "heroes/HeroData.h"
#include "heroes/LineupHelper.h"
#include "match/BattleData.h"
#include "match/BattleView.h"
#include "net/Messages.h"
#include "record/Recorder.h"
#include "scenes/GameSceneManager.h"
#include "state/CityPropertyValueData.h"
#include "town/MapRawDataSceneLoader.h"
#include "ui/UIManager.h"

namespace Ostra {

using GameBattle::BattleData, GameBattle::BattleManager;

void PlunderScene::init(const Value& objParam) {
  BattleScene::init(objParam);
  battleState().isRecorded = true;
  Recorder::Instance().InitRandomSeed(0);
  sceneLoader = opponentCityLoader(*sceneParam);
}

void PlunderScene::load() {
  BattleScene::load();
  onReply<ServerJsonPackage>("C2S_Battle_Log", {this, &PlunderScene::OnBattleLog});
  onReply<ServerJsonPackage>("C2S_Sneak_Raid", {this, &PlunderScene::OnSneakHandler});
  battleLog_ = std::make_unique<BattleLog>(*this);
  battleView().UpdateViewState(BattleView::State::Init);
  ShowSceneUI({this, &PlunderScene::begin});
}

// Everything is there: the player looks at the city.
void PlunderScene::begin() {
  BattleData::Instance().Attacker->InitAllHeroBattleState();
  SetBattleShowTime(sceneParam->MaxSearchTime);
  battleView().UpdateViewState(BattleView::State::SearchEnemy);
  BattleManager::Instance().BattleStart();
}

void PlunderScene::EnterBattle() {
  sendStart();
  battleLog_->SendCityStartLog();
  BattleScene::EnterBattle();
}

void PlunderScene::sendStart() {
  if (!std::exchange(isSendStart_, true)) battleLog_->SendStartLog();
}

// The service counts ten of these seconds where three have passed: it expects news about every 50 steps.
void PlunderScene::onStep() {
  constexpr float kCountedStep = 0.1f;
  battleLog_->Update(kCountedStep);
}

void PlunderScene::onBattleOver(bool isWin, BattleEndStyle style) {
  const GameBattle::BattleDefenderItem& defender = *BattleData::Instance().Defender;
  const BattleState& battle = battleState();
  result.PlunderGoldNum = defender.MaxPlunderCoin - battle.PlunderGold;
  result.PlunderFoodNum = defender.MaxPlunderFood - battle.PlunderFood;
  result.PlunderHonorNum = std::abs(CaculateHonor());
  result.IsHaveBuff = std::ranges::count(defender.lawBuffListIDs, "Buff_Feat_law_2_31") > 0 ? 1 : 2;

  Recorder::Instance().cityResult = {.CityBattleResult = static_cast<int32_t>(style),
      .isCityBattleWin = isWin,
      .CityStars = battle.BattleStar,
      .CityOverFrame = battle.Frame,
      .PlunderGold = result.PlunderGoldNum,
      .PlunderFood = result.PlunderFoodNum,
      .Honour = CaculateHonor(),
      .IsHaveHonorBuff = result.IsHaveBuff,
      .BuildingDestoryPercent = BuildingDestoryPercent(),
      .DestoryBuildNumber = battle.DestoryBuildNumber,
      .KillHeroNumber = battle.KillHeroNumber,
      .KillSoliderNumber = battle.KillSoliderNumber,
      .UserID = std::to_string(defender.PlayerData.userId)};
  sendStart();
  battleLog_->SendCityEndLog();
  ++GameData::CityPropertyValueData::Instance().GetTimes(CityPropertyValueType::DailyPvpTimes).dailyTimes;
}

// Only the last word is answered with a result.
void PlunderScene::OnBattleLog(const ServerJsonPackage& reply) {
  if (!PlunderResult::isResult(reply.Data())) return;
  result.take(reply.Data());
  for (const auto& hero : LineupHelper::GetHeroDataList(BattleLineupType::Attack))
    hero->ChangeMasteryExp(result.HeroMasteryExp);
  Recorder& recorder = Recorder::Instance();
  recorder.cityResult.PlunderGold = result.PlunderGoldNum;
  recorder.cityResult.PlunderFood = result.PlunderFoodNum;
  recorder.cityResult.Honour = result.PlunderHonorNum;
  recorder.cityResult.PlunderArchievementList = result.PlunderArchievementList;
  recorder.MakeJson();
  EventHelper::Do(OnResult);
}

void PlunderScene::OnSneakHandler(const ServerJsonPackage& reply) {
  const bool worked = jsonText(reply.Data()) == "1";
  BattleManager& manager = BattleManager::Instance();
  manager.isSneaked = true;
  if (worked) manager.EnterMode = GameBattle::EnterMode::SurpriseAttack;
  SneakAttackType = Recorder::Instance().BattleState = worked ? 1 : 2;
  SoundManager::Instance().PlaySound(
      AssetType::Sound, worked ? "SOUND_EFFECT_BATTLE_ASSAULT_WIN" : "SOUND_EFFECT_BATTLE_ASSAULT_FAIL");
  KvLib::UIManager::Instance().Show("Panel_SneakView");
}

void PlunderScene::exit() {
  battleLog_.reset();
  BattleScene::exit();
}

const Described<PlunderScene, KvLib::GameSceneBase> kPlunderScene = {
    {"Instance", +[] { return KvLib::GameSceneManager::Instance().Cur<PlunderScene>(); }},
    {"result", &PlunderScene::result},
    {"OnResult", &PlunderScene::OnResult},
};

}  // namespace Ostra
