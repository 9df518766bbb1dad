#include "ground/SceneKind.h"

#include <algorithm>

#include "scenes/GameSceneManager.h"
#include "state/BattleHooks.h"

namespace Ostra {

using KvLib::GameSceneType;

namespace {

// The scenes with a battle. In a PVE scene, the opponent can also be a player: see isAgainstPlayer.
struct BattleKind {
  GameSceneType scene;
  BattleStage stage = BattleStage::Castle;
  BattleType type = BattleType::None;
  bool plunder = false;
};
constexpr BattleKind kBattleKinds[] = {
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

const BattleKind* battleKind() {
  const GameSceneType scene = SceneKind::scene_status();
  const auto* found = std::find_if(
      std::begin(kBattleKinds), std::end(kBattleKinds), [&](const BattleKind& kind) { return kind.scene == scene; });
  return found == std::end(kBattleKinds) ? nullptr : found;
}

bool isAgainstPlayer(const BattleKind& kind) {
  return kind.scene == GameSceneType::PveScene && battleHooks().battle().pvp;
}

}  // namespace

GameSceneType SceneKind::scene_status() { return KvLib::GameSceneManager::Instance().CurSceneType(); }

bool SceneKind::IsBattleScene() { return battleKind() != nullptr; }

BattleStage SceneKind::CurBattleStage() {
  const BattleKind* kind = battleKind();
  return kind ? kind->stage : BattleStage::Castle;
}

BattleType SceneKind::CurBattleType() {
  const BattleKind* kind = battleKind();
  if (!kind) return BattleType::None;
  return isAgainstPlayer(*kind) ? BattleType::PVP : kind->type;
}

bool SceneKind::IsStageOfHeroes() { return CurBattleType() == BattleType::PVE && battleHooks().battle().sort == 1; }

bool SceneKind::IsPlunderScene() {
  const BattleKind* kind = battleKind();
  return kind && (kind->plunder || isAgainstPlayer(*kind));
}

bool SceneKind::IsCityScene() {
  const GameSceneType scene = scene_status();
  return scene == GameSceneType::PlayerScene || scene == GameSceneType::EditScene || scene == GameSceneType::PveEditor;
}

const EnumTable<BattleStage> kBattleStage = Members<BattleStage::OutCastle, BattleStage::Castle>{};
const EnumTable<BattleType> kBattleType = Members<BattleType::None, BattleType::PVP, BattleType::PVE>{};

}  // namespace Ostra
