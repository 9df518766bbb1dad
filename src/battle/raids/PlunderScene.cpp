#include "raids/PlunderScene.h"

#include "assets/PoolManager.h"
#include "assets/SoundManager.h"
#include "camera/CameraShots.h"
#include "core/EventHelper.h"
#include "core/OstraUtil.h"
#include "fighters/HeroMoveBack.h"
#include "fighters/Rosters.h"
#include "ground/GameSceneHelper.h"
#include "heroes/HeroData.h"
#include "heroes/LineupHelper.h"
#include "match/BattleData.h"
#include "net/Messages.h"
#include "raids/FlyArrowInSneak.h"
#include "record/Recorder.h"
#include "scenes/GameSceneManager.h"
#include "state/CityPropertyValueData.h"
#include "ui/UIManager.h"

namespace Ostra {

using GameBattle::BattleData, GameBattle::BattleManager;

void PlunderScene::init(const Value& objParam) {
  CityAttackScene::init(objParam);
  battleState().isRecorded = true;
}

void PlunderScene::load() {
  CityAttackScene::load();
  onReply<ServerJsonPackage>("C2S_Battle_Log", {this, &PlunderScene::OnBattleLog});
  onReply<ServerJsonPackage>("C2S_Sneak_Raid", {this, &PlunderScene::OnSneakHandler});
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

// The service counts ten of these seconds where three have passed: it expects news about every 50 steps.
void PlunderScene::onStep() {
  constexpr float kCountedStep = 0.1f;
  battleLog_->Update(kCountedStep);
}

void PlunderScene::onBattleOver(bool isWin, BattleEndStyle style) {
  CityAttackScene::onBattleOver(isWin, style);
  const BattleState& battle = battleState();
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
      .UserID = std::to_string(BattleData::Instance().Defender->PlayerData.userId)};
  sendStart();
  battleLog_->SendCityEndLog();
  auto& counts = GameData::CityPropertyValueData::Instance();
  counts.SetIntValue(
      CityPropertyValueType::DailyPvpTimes, counts.GetIntValue(CityPropertyValueType::DailyPvpTimes) + 1);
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
  TimePause = false;
  manager.isSneaked = true;
  if (worked) manager.EnterMode = GameBattle::EnterMode::SurpriseAttack;
  if (worked) shootAtTheWatch();
  SneakAttackType = Recorder::Instance().BattleState = worked ? 1 : 2;
  SoundManager::Instance().PlaySound(
      AssetType::Sound, worked ? "SOUND_EFFECT_BATTLE_ASSAULT_WIN" : "SOUND_EFFECT_BATTLE_ASSAULT_FAIL");
  KvLib::UIManager::Instance().Show("Panel_SneakView");
}

// Out of the dark, before anybody sees who comes.
void PlunderScene::shootAtTheWatch() {
  constexpr int32_t kArrows = 12;
  constexpr float kAway = 14, kApart = 0.6f, kSeconds = 0.9f, kGravity = 24, kTilt = -40;
  const Ref<ICityGate> gate = GameSceneHelper::ChengmenGroup();
  const auto place = gate ? gate->GetGatePos() : std::nullopt;
  for (int32_t i = 0; place && i < kArrows; ++i) {
    const vec3 aside(0, 0, kApart * (static_cast<float>(i) - kArrows / 2.0f)),
        late(0.3f * static_cast<float>(i % 4), 0, 0);
    const Ref<Object> arrow = PoolInstantiater::Spawn("Skill/Arrow", *place);
    if (!arrow) return;
    arrow->add<FlyArrowInSneak>()->StartFly(
        *place + vec3(kAway, 0, 0) + aside + late, *place + aside + late, kSeconds, kGravity, kTilt);
  }
  for (const Ref<GameBattle::Fighter>& guard : GameBattle::rosters().OutBattleEnemeys)
    if (guard) OstraUtil::TouchComponent<GameBattle::HeroMoveBack>(guard->object())->HurtMoveBack();
}

void PlunderScene::exit() {
  battleLog_.reset();
  BattleScene::exit();
}

const Described<PlunderScene, KvLib::GameSceneBase> kPlunderScene = {
    {"Instance", +[] { return KvLib::GameSceneManager::Instance().Cur<PlunderScene>(); }},
    Members<&PlunderScene::result>{},
};

}  // namespace Ostra
