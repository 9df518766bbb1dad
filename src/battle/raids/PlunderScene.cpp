#include "raids/PlunderScene.h"

#include "core/EventHelper.h"
#include "match/BattleData.h"
#include "net/Messages.h"
#include "record/Recorder.h"
#include "scenes/GameSceneManager.h"
#include "state/CityPropertyValueData.h"

namespace Ostra {

using GameBattle::BattleData;

void PlunderScene::init(const Value& objParam) {
  CityAttackScene::init(objParam);
  battleState().isRecorded = true;
}

void PlunderScene::load() {
  CityAttackScene::load();
  onReply<ServerJsonPackage>("C2S_Battle_Log", {this, &PlunderScene::OnBattleLog});
  battleLog_ = std::make_unique<BattleLog>(*this);
}

void PlunderScene::EnterBattle() {
  sendStart();
  battleLog_->SendCityStartLog();
  BattleScene::EnterBattle();
}

void PlunderScene::sendStart() {
  if (!std::exchange(isSendStart_, true)) battleLog_->SendStartLog();
}

void PlunderScene::onStep() { battleLog_->Update(); }

void PlunderScene::onBattleOver(bool isWin, BattleEndStyle style) {
  CityAttackScene::onBattleOver(isWin, style);
  const BattleState& battle = battleState();
  Recorder::Instance().cityResult = {.CityBattleResult = static_cast<int32_t>(style),
      .isCityBattleWin = isWin,
      .CityStars = battle.BattleStar,
      .CityOverFrame = battle.Frame,
      .PlunderGold = result.PlunderGoldNum,
      .PlunderFood = result.PlunderFoodNum,
      .Honour = result.PlunderHonorNum,
      .IsHaveHonorBuff = result.IsHaveBuff,
      .BuildingDestoryPercent = BuildingDestoryPercent(),
      .DestoryBuildNumber = battle.DestoryBuildNumber,
      .KillHeroNumber = battle.KillHeroNumber,
      .KillSoliderNumber = battle.KillSoliderNumber,
      .UserID = std::to_string(BattleData::Instance().Defender->PlayerData.userId)};
  sendStart();
  battleLog_->SendCityEndLog();
  auto& counts = GameData::CityPropertyValueData::Instance();
  counts.SetIntValue(
      CityPropertyValueType::DailyPvpTimes, counts.GetIntValue(CityPropertyValueType::DailyPvpTimes) + 1);
}

// Ignores all answers except for the answer to the last message, which contains the result.
void PlunderScene::OnBattleLog(const ServerJsonPackage& reply) {
  if (!PlunderResult::isResult(reply.Data())) return;
  result.take(reply.Data());
  applyMasteryExperience();
  Recorder& recorder = Recorder::Instance();
  recorder.cityResult.PlunderGold = result.PlunderGoldNum;
  recorder.cityResult.PlunderFood = result.PlunderFoodNum;
  recorder.cityResult.Honour = result.PlunderHonorNum;
  recorder.cityResult.PlunderArchievementList = result.PlunderArchievementList;
  recorder.MakeJson();
  EventHelper::Do(OnResult);
}

void PlunderScene::exit() {
  battleLog_.reset();
  BattleScene::exit();
}

const MemberTable<PlunderScene, KvLib::GameSceneBase> kPlunderScene = {
    {"Instance", +[] { return KvLib::GameSceneManager::Instance().Cur<PlunderScene>(); }},
    Members<&PlunderScene::result>{},
};

}  // namespace Ostra
