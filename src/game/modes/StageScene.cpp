#include "modes/StageScene.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "account/PlayerInfo.h"
#include "assets/PoolManager.h"
#include "camera/CameraMove.h"
#include "core/EventHelper.h"
#include "core/KvEventManager.h"
#include "core/RunTimer.h"
#include "field/StageCompletionWaiter.h"
#include "fighters/BattleUnits.h"
#include "ground/GameMapRoot.h"
#include "ground/Ground.h"
#include "heroes/PlayerHeroData.h"
#include "match/BattleData.h"
#include "modes/BattleRequests.h"
#include "modes/StageProgress.h"
#include "modes/arena/ArenaScene.h"
#include "modes/arena/ArenaViewModel.h"
#include "net/Messages.h"
#include "reflection/NotNull.h"
#include "scenes/GameSceneManager.h"
#include "state/BattleHooks.h"
#include "tables/ExcelData.h"
#include "tables/StageTableItem.h"
#include "tasks/RandomTaskData.h"
#include "ui/Screens.h"
#include "ui/UIID.h"
#include "widgets/ItemDialogs.h"
#include "world/Log.h"

namespace Ostra {

using GameBattle::BattleData, GameBattle::BattleManager, GameBattle::HelpUnit, GameBattle::StageCompletionWaiter;

void StageScene::open(const StageModeConfig& mode, std::shared_ptr<BattleSceneParam> param) {
  BattleScene::open(std::make_shared<StageScene>(mode), std::move(param), mode.animation);
}

const std::string& StageScene::stage() const { return BattleData::Instance().Defender->TargetPVEListID; }

const PveSceneParam* StageScene::found() const {
  const auto* const param = dynamic_cast<const PveSceneParam*>(sceneParam.get());
  return param && !param->ExploreGUID.empty() ? param : nullptr;
}

namespace {

vec3 middleOf(const GameBattle::BattleUnits::List& side) {
  vec3 sum(0);
  float count = 0;
  for (const Ref<GameBattle::Fighter>& each : side)
    if (each) sum += each->transform().position(), ++count;
  return sum / std::max(count, 1.0f);
}

}  // namespace

void StageScene::begin() {
  CityAttackScene::begin();
  helpUnitList_ = BattleData::Instance().Defender->helpUnitList;
  if (mode_.open) mode_.open();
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

// Battles between heroes need less space than a city, so the camera moves closer, to the middle between the two sides.
void StageScene::EnterBattle() {
  constexpr float kNear = 27, kTime = 0.8f;
  constexpr vec3 kAboveTheCards{-2, 0, 0};
  CityAttackScene::EnterBattle();
  if (sceneParam->BattleSort != BattleSort::HeroBattle) return;
  const GameBattle::BattleUnits& sides = GameBattle::battleUnits();
  const auto comeNear = [] { CameraMove::Instance()->ZoomTo(kNear, kTime, {}); };
  if (sides.Players.empty() || sides.OutBattleEnemeys.empty()) return comeNear();
  const vec3 meeting = (middleOf(sides.Players) + middleOf(sides.OutBattleEnemeys)) / 2.0f;
  CameraMove::Instance()->CenterTarget(meeting + kAboveTheCards, comeNear);
}

void StageScene::onBattleOver(bool isWin, BattleEndStyle style) {
  CityAttackScene::onBattleOver(isWin, style);
  if (mode_.end) mode_.end(*this, isWin ? battleState().BattleStar : 0);
}

void StageScene::receiveGains(const Gains& told) {
  gains = told;
  EventHelper::Do(OnResult);
  StageCompletionWaiter::Instance().IsCompleteRecoverMissionReward(true);
  StageCompletionWaiter::Instance().IsCompleteRecoverMissionStairReward(true);
  if (awaitsAnswer()) showEnd();
}

namespace {

constexpr const char *kStageGains = "Stage", *kMissionGains = "MissionReward", *kChestGains = "MissionStairReward";

}  // namespace

// Shows the gains of the battle and of the mission in the result. celebrate() shows the gains of the chest.
void StageScene::receiveNamedGains(const OrderedMap<std::string, Gains>& named) {
  namedGains_ = named;
  Gains all = gainsOf(kStageGains);
  const Gains prizes = gainsOf(kMissionGains);
  all.insert(all.end(), prizes.begin(), prizes.end());
  receiveGains(all);
}

StageScene::Gains StageScene::gainsOf(const std::string& name) const {
  const Gains* const some = namedGains_.find(name);
  return some ? *some : Gains();
}

namespace {

Routine untilClosed(std::string screen) {
  bool isClosed = false;
  const Subscription news = screens().OnCloseUIAfter.add([&](const std::string& id) { isClosed |= id == screen; });
  co_await until([&] { return isClosed; });
}

}  // namespace

void StageScene::celebrate(Callback<> then) {
  RunTimer::Instance().start(showGainScreens(std::move(then)), &BattleManager::Instance().scope);
}

Routine StageScene::showGainScreens(Callback<> then) {
  for (const ServerDataSynchronize::ReqVO& gain : Gains(gains)) {
    const auto hero =
        gain.catalog == "Her" ? GameData::PlayerHeroData::Instance().GetDataByKey(std::stoll(gain.extend2)) : nullptr;
    if (!hero) continue;
    screens().Show("Panel_HeroComes", hero);
    co_await untilClosed("Panel_HeroComes");
  }
  if (const Gains chest = gainsOf(kChestGains); !chest.empty()) {
    screens().Close("Panel_BattleResultUI");  // it would cover the chest
    ItemDialogs::BoxAward(textOf("UI_WorldMap_ChestOpens"), true, QDNWDef::DefInstance::createDefReqs(chest), {}, "");
    co_await untilClosed(UIID::Dialog_BoxAward);
  }
  EventHelper::Do(then);
}

// --- Help for the defender.

void StageScene::onStep() {
  const float passed = World::current().clock.delta();
  std::vector<HelpUnit> arriving;
  std::erase_if(helpUnitList_, [&](HelpUnit& help) {
    const bool isThere = help.HelpUnitTime <= 0;
    if (isThere) arriving.push_back(help);
    help.HelpUnitTime -= passed;
    return isThere;
  });
  for (const HelpUnit& help : arriving) summonHelpers(help);
}

bool StageScene::summonReinforcements() {
  const std::vector<HelpUnit> arriving = std::exchange(helpUnitList_, {});
  for (const HelpUnit& help : arriving) summonHelpers(help);
  return !arriving.empty();
}

namespace {

// Returns the position at which a group of helpers arrives. It is on a circle around the middle of the map.
vec3 arrivalOf(const HelpUnit& help) {
  constexpr float kFromEdge = 1, kRadian = 0.017453292f, kEighth = 45;
  const vec2 half = vec2(ground().Grid_X, ground().Grid_Y) * 0.5f;
  const float radius = std::min(half.x, half.y) - kFromEdge;
  const float angle = -static_cast<float>(help.HelpUnitPos) * kRadian * kEighth;
  return GameMapRoot::Instance()->DropRange->transform.position() +
         vec3(half.x + std::cos(angle) * radius, 0, half.y + std::sin(angle) * radius);
}

}  // namespace

// Spawns a group of helpers in a square formation.
void StageScene::summonHelpers(const HelpUnit& help) {
  constexpr const char* kArrival = "Hero/Effect_Her_common/Effect_Uni_SummonSoldiers";
  constexpr float kApart = 0.7f, kSeconds = 3;
  const vec3 middle = arrivalOf(help);
  const int32_t half = toInt(std::ceil(std::sqrt(static_cast<float>(help.HelpUnitNum)) * 0.5f)), side = 2 * half;
  for (int32_t i = 0; i < help.HelpUnitNum; ++i) {
    const vec3 place = middle + vec3(i / side - half, 0, i % side - half) * kApart;
    const auto soldier =
        BattleManager::Instance().AddSoldier(help.HelpUnitId, place, GameBattle::BaseObject::Camp::Enemy);
    if (!soldier) continue;
    soldier->StartAI(true);
    PoolInstantiater::UnSpawn(true, PoolInstantiater::Spawn(kArrival, soldier->transform().position()), kSeconds);
  }
  KvEventManager::Inst().CallEvent("StageScene.HelpersCome");
}

namespace {

void leaveForStage(BattleModeType kind, const std::string& stage) {
  if (const ArenaModeConfig* const arena = ArenaModeConfig::of(kind)) return ArenaScene::open(*arena);
  if (kind == BattleModeType::PlunderMonster) return BattleRequests::openCamp(stage);
  const StageModeConfig* const mode = StageModeConfig::of(kind);
  if (!mode) return Log::error("未实现的BattleModeType:{}", static_cast<int32_t>(kind));
  try {
    // The tower's battle has the mode of a level.
    StageScene::open(
        *mode, mode->fill(kind == BattleModeType::ZivozideThreeArmyPve ? BattleModeType::PVE : kind, stage));
  } catch (const std::exception& fault) {
    Log::exception("Entering the stage " + stage, fault);
    screens().DriftAlertName("UI_Scene_NotLoaded");
  }
}

}  // namespace

void startModes() {
  onReply<Json>("C2S_Explore_Push", [](const Json& finds) { StageProgress::Instance().readFoundLevels(finds); });
  BattleHooks& asked = battleHooks();
  asked.leaveForStage = &leaveForStage;
  asked.readModes = [](StopwatchItem&, const Json& city) -> Routine {
    StageProgress::Instance().read(city);
    ArenaViewModel::Instance().read(city);
    if (PlayerInfo::Instance().IsMyCity()) RandomTaskData::Instance().Init(city);
    co_return;
  };
  asked.unlocked = [](const std::string& codeName, int32_t level, int32_t before) {
    RandomTaskData::Instance().FuncUnLock(codeName, level, before);
  };
  asked.isLevelOver = [](const std::string& stage) { return StageProgress::Instance().hasPassed(stage); };
}

namespace {

using Scene = NotNull<StageScene>;
using GainsOrNone = std::optional<StageScene::Gains>;

GainsOrNone unlessEmpty(const StageScene::Gains& all) { return all.empty() ? std::nullopt : GainsOrNone(all); }

template <const char* const& name>
GainsOrNone named(const Scene& scene) {
  return unlessEmpty(scene->gainsOf(name));
}

}  // namespace

// Used by the module's result screens.
const MemberTable<StageScene, KvLib::GameSceneBase> kStageScene = {
    {"Instance", +[] { return KvLib::GameSceneManager::Instance().Cur<StageScene>(); }},
    {"celebrate", +[](const Scene& scene, Callback<> then) { scene->celebrate(std::move(then)); }},
    {"IsPvp", +[](const Scene& scene) { return scene->sceneParam->BattleMode == BattleModeType::PVEForPVP; }},
    {"exploreGUID", +[](const Scene& scene) { return scene->found() ? scene->found()->ExploreGUID : std::string(); }},
    {"exploreEventId",
        +[](const Scene& scene) { return scene->found() ? scene->found()->ExploreEventId : std::string(); }},
    {"StageTableItem", +[](const Scene& scene) { return ExcelData::GetStageDic().find(scene->stage()); }},
    {"RewardReqVOs",  // the answer to the result of military affairs has no gains
        +[](const Scene& scene) {
          const bool isAffair = scene->SceneType() == KvLib::GameSceneType::EventStagePevScene;
          return isAffair ? std::nullopt : unlessEmpty(scene->gains);
        }},
    {"StageRewardReqVOs", &named<kStageGains>},  // gains of a battle for a stage on the world map
    {"MissionRewardReqVOs", &named<kMissionGains>},
    {"MissionStairRewardReqVOs", &named<kChestGains>},
};

}  // namespace Ostra
