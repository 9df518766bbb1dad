#include "ground/CurrentScene.h"

#include <algorithm>

#include "scenes/GameSceneManager.h"
#include "state/BattleHooks.h"

namespace Ostra {

using KvLib::GameSceneType;

namespace {

// The scenes with a battle. If the search for an opponent finds a camp, the battle is a PveScene, but counts as a raid
// on a player: see isAgainstPlayer.
struct BattleTypeOfScene {
  GameSceneType scene;
  BattleStage stage = BattleStage::Castle;
  BattleType type = BattleType::None;
  bool plunder = false;
};
constexpr BattleTypeOfScene kBattleScenes[] = {
    {GameSceneType::Arena, BattleStage::OutCastle},
    {GameSceneType::PerformingScene, BattleStage::OutCastle},
    {GameSceneType::PlunderScene, BattleStage::Castle, BattleType::PVP, true},
    {GameSceneType::PlunderRecordScene},
    {GameSceneType::CityBattleScene, BattleStage::Castle, BattleType::PVP},
    {GameSceneType::ExpeditionScene, BattleStage::Castle, BattleType::PVP},
    {GameSceneType::DuelBattleScene, BattleStage::Castle, BattleType::PVP},
    {GameSceneType::PlunderMonsterScene, BattleStage::Castle, BattleType::PVE, true},
    {GameSceneType::PveScene, BattleStage::Castle, BattleType::PVE},
    {GameSceneType::WorldMapStagePveScene, BattleStage::Castle, BattleType::PVE},
    {GameSceneType::MissionEventStagePveScene, BattleStage::Castle, BattleType::PVE},
    {GameSceneType::ZivozideThreeArmyPveScene, BattleStage::Castle, BattleType::PVE},
    {GameSceneType::EventStagePevScene, BattleStage::Castle, BattleType::PVE},
    {GameSceneType::MajiaPveScene, BattleStage::Castle, BattleType::PVE},
    {GameSceneType::GuideBattleScene, BattleStage::Castle, BattleType::PVE},
};

const BattleTypeOfScene* battleScene() {
  const GameSceneType scene = CurrentScene::scene_status();
  const auto* found = std::find_if(std::begin(kBattleScenes), std::end(kBattleScenes),
      [&](const BattleTypeOfScene& info) { return info.scene == scene; });
  return found == std::end(kBattleScenes) ? nullptr : found;
}

bool isAgainstPlayer(const BattleTypeOfScene& info) {
  return info.scene == GameSceneType::PveScene && battleHooks().battle().pvp;
}

}  // namespace

GameSceneType CurrentScene::scene_status() { return KvLib::GameSceneManager::Instance().CurSceneType(); }

bool CurrentScene::IsBattleScene() { return isBattle(scene_status()); }

BattleStage CurrentScene::CurBattleStage() {
  const BattleTypeOfScene* info = battleScene();
  return info ? info->stage : BattleStage::Castle;
}

BattleType CurrentScene::CurBattleType() {
  const BattleTypeOfScene* info = battleScene();
  if (!info) return BattleType::None;
  return isAgainstPlayer(*info) ? BattleType::PVP : info->type;
}

bool CurrentScene::IsStageOfHeroes() { return CurBattleType() == BattleType::PVE && battleHooks().battle().sort == 1; }

bool CurrentScene::IsPlunderScene() {
  const BattleTypeOfScene* info = battleScene();
  return info && (info->plunder || isAgainstPlayer(*info));
}

bool CurrentScene::IsCityScene() {
  const GameSceneType scene = scene_status();
  return scene == GameSceneType::PlayerScene || scene == GameSceneType::EditScene || scene == GameSceneType::PveEditor;
}

const EnumTable<BattleStage> kBattleStage = Members<BattleStage::OutCastle, BattleStage::Castle>{};
const EnumTable<BattleType> kBattleType = Members<BattleType::None, BattleType::PVP, BattleType::PVE>{};

}  // namespace Ostra
