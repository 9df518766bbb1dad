#include "modes/StageScene.h"

#include "account/PlayerInfo.h"
#include "camera/CameraMove.h"
#include "core/EventHelper.h"
#include "match/BattleData.h"
#include "modes/Outings.h"
#include "modes/StageProgress.h"
#include "modes/arena/ArenaOffers.h"
#include "modes/arena/ArenaScene.h"
#include "scenes/GameSceneManager.h"
#include "state/BattleHandOvers.h"
#include "tasks/RandomTaskData.h"
#include "world/Log.h"

namespace Ostra {

using GameBattle::BattleData;

void StageScene::open(const StageMode& mode, const std::string& stage, std::shared_ptr<BattleSceneParam> param) {
  param->BattleMode = mode.mode;
  mode.fill(*param, stage);
  auto& scenes = KvLib::GameSceneManager::Instance();
  scenes.LoadScene2(std::make_shared<StageScene>(mode), scenes.kClouds, {}, std::move(param));
}

const std::string& StageScene::stage() const { return BattleData::Instance().Defender->TargetPVEListID; }

void StageScene::begin() {
  CityAttackScene::begin();
  if (sceneParam->BattleSort != BattleSort::HeroBattle) return;
  constexpr vec3 kClearOfTheCards{-5.5f, 0, 0};
  ShowOutCityPutHeroArea();
  const Ref<CameraMove> camera = CameraMove::Instance();
  camera->CenterTarget(camera->GetScreenCenter() + kClearOfTheCards, {});
}

void StageScene::BattleStart() {
  if (mode_.begin) mode_.begin(*this);
  BattleScene::BattleStart();
}

// Heroes alone fill less than a city.
void StageScene::EnterBattle() {
  constexpr float kNear = 27, kTime = 0.8f;
  CityAttackScene::EnterBattle();
  if (sceneParam->BattleSort == BattleSort::HeroBattle) CameraMove::Instance()->ZoomTo(kNear, kTime, {});
}

void StageScene::onBattleOver(bool isWin, BattleEndStyle) {
  if (mode_.end) mode_.end(*this, isWin ? battleState().BattleStar : 0);
}

void StageScene::take(const Gains& told) {
  gains = told;
  EventHelper::Do(OnResult);
}

void StageScene::takeAll(const OrderedMap<std::string, Gains>& named) {
  Gains all;
  for (const auto& [name, some] : named) all.insert(all.end(), some.begin(), some.end());
  take(all);
}

namespace {

void leaveForStage(BattleModeType kind, const std::string& stage) {
  if (const ArenaMode* const arena = ArenaMode::of(kind)) return ArenaScene::open(*arena);
  if (kind == BattleModeType::PlunderMonster) return Outings::camp(stage);
  const StageMode* const mode = StageMode::of(kind);
  if (!mode) return Log::error("未实现的BattleModeType:{}", static_cast<int32_t>(kind));
  StageScene::open(*mode, stage, std::make_shared<BattleSceneParam>());
}

}  // namespace

void startModes() {
  BattleHandOvers& asked = battleHandOvers();
  asked.leaveForStage = &leaveForStage;
  asked.readModes = [](StopwatchItem&, const Json& city) -> Routine {
    StageProgress::Instance().read(city);
    ArenaOffers::Instance().read(city);
    if (PlayerInfo::Instance().IsMyCity()) RandomTaskData::Instance().Init(city);
    co_return;
  };
  asked.unlocked = [](const std::string& codeName, int32_t level, int32_t before) {
    RandomTaskData::Instance().FuncUnLock(codeName, level, before);
  };
  asked.isLevelOver = [](const std::string& stage) { return StageProgress::Instance().hasPassed(stage); };
}

}  // namespace Ostra
