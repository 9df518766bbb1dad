#include <algorithm>

#include "account/ModeServerMessages.h"
#include "heroes/BuildingAddress.h"
#include "heroes/MajiaGameData.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptExploreMessageHandle.h"
#include "match/GameBattleHelper.h"
#include "modes/StageScene.h"
#include "net/messages/Battles.h"
#include "state/EventData.h"
#include "ui/Screens.h"

// The kinds of stages. Most of them send one message to the server when the battle starts, and another with the result.
namespace Ostra {

namespace {

using KvLib::GameSceneType;

BuildingAddress townHall() { return BuildingAddress::townHall(); }

template <class Request>
void sendStage(const StageScene& scene) {
  townHall().send(Request{scene.stage()});
}

template <class Request>
void askGains(StageScene& scene, int32_t stars) {
  townHall().ask<StageScene::Gains>(Request{stars}, {&scene, &StageScene::receiveGains});
}

void endTower(StageScene& scene, int32_t stars) {
  auto& tower = ServerMessages::ZivozideThreeArmyServerMessage::Instance();
  tower.SendC2S_ClimbingTower_Result(stars, {&scene, &StageScene::receiveGains});
}

void askStage(StageScene& scene, int32_t stars) {
  townHall().ask<OrderedMap<std::string, StageScene::Gains>>(
      C2S_PVE_Result{stars}, {&scene, &StageScene::receiveNamedGains});
}

void beginAffair(const StageScene& scene) {
  const int32_t index = std::exchange(GameData::EventData::Instance().CurIndex, -1);
  if (index == -1) return Log::error("当前下标为-1");
  townHall().send(C2S_Affair_Init{index, scene.stage()});
}

void endAffair(StageScene& scene, int32_t stars) {
  townHall().send(C2S_Affair_Result{stars});
  if (stars > 0) GameData::EventData::Instance().RefreshStageList(scene.stage());
}

void beginLevel(const StageScene& scene) {
  const PveSceneParam* const find = scene.found();
  if (!find) return sendStage<C2S_PVE_Level_InitUnit>(scene);
  if (const auto& explorer = HotScriptClassMapping::ExploreMessageHandle)
    explorer->SendOnC2S_Explore_Event_Start(find->ExploreGUID, find->ExploreEventId);
}

void endLevel(StageScene& scene, int32_t stars) {
  if (const PveSceneParam* const find = scene.found())
    return townHall().send(C2S_Explore_Event_End{find->ExploreEventId, find->ExploreGUID, stars, stars > 0 ? 1 : 0});
  const BattleState& battle = battleState();
  const auto& defender = *GameBattle::BattleData::Instance().Defender;
  townHall().send(C2S_PVE_Level_Result{.star = stars,
      .battleLoss = battle.OwnLosses,
      .gold = defender.MaxPlunderCoin - battle.PlunderGold,
      .food = defender.MaxPlunderFood - battle.PlunderFood,
      .spells = battle.TacticsUsed});
}

// Reports a victory in a stage of the edition for reviewers of app stores.
void endExamined(StageScene& scene, int32_t stars) {
  if (stars == 0) return;
  townHall().send(C2S_Majia_PVE_Result{scene.stage()});
  GameData::MajiaData::MajiaGameData::Instance().AddPassCity(scene.stage());
}
void showWhereToTap() {
  constexpr int32_t kX = 160, kY = -145;
  screens().Show(UIID::Panel_MajiaPlayerGuide, kX, kY);
}

constexpr bool kAnswered = true;
constexpr int32_t kTwice = 2;

using Battle = GameBattleHelper;
using Param = BattleSceneParam;

constexpr StageModeConfig kModes[] = {
    {BattleModeType::PVE, GameSceneType::PveScene, &Battle::FillBattleData_PVEByPVE_LEVELTable<Param>, &beginLevel,
        &endLevel},
    {BattleModeType::PVEForPVP, GameSceneType::PveScene, &Battle::FillBattleData_PVEByPVE_LEVELTable<Param>, nullptr,
        &endLevel},
    {BattleModeType::WorldMapStagePve, GameSceneType::WorldMapStagePveScene,
        &Battle::FillBattleData_PVEByStageTableItem<Param>, &sendStage<C2S_PVE_Init>, &askStage, kAnswered},
    {BattleModeType::MissionEventStagePve, GameSceneType::MissionEventStagePveScene,
        &Battle::FillBattleData_PVEByStageEvent<Param>, &sendStage<C2S_PVE_Event_Init>, &askGains<C2S_PVE_Event_Result>,
        kAnswered},
    {BattleModeType::ZivozideThreeArmyPve, GameSceneType::ZivozideThreeArmyPveScene,
        &Battle::FillBattleData_PVEByPVE_Challenge_Mission<Param>, &sendStage<C2S_ClimbingTower_Init>, &endTower,
        kAnswered, kTwice},
    {BattleModeType::EventStagePev, GameSceneType::EventStagePevScene,
        &Battle::FillBattleData_PVEByQuestStageTable<Param>, &beginAffair, &endAffair, !kAnswered, kTwice},
    {BattleModeType::MajiaPve, GameSceneType::MajiaPveScene, &Battle::FillBattleData_PVEByExamineTableItem<Param>,
        nullptr, &endExamined, !kAnswered, kTwice, &showWhereToTap, KvLib::GameSceneManager::kClouds},
};

}  // namespace

const StageModeConfig* StageModeConfig::of(BattleModeType mode) {
  const auto* const found = std::ranges::find(kModes, mode, &StageModeConfig::mode);
  return found == std::end(kModes) ? nullptr : found;
}

}  // namespace Ostra
