#include "field/FieldServices.h"

#include "field/BattleScene.h"
#include "match/BattleData.h"
#include "match/BattleScreenHooks.h"
#include "record/Recorder.h"
#include "scenes/GameSceneManager.h"
#include "state/BattleHooks.h"

namespace Ostra {

using GameBattle::BattleData;
using GameBattle::BattleManager;

namespace {

BattleHooks::Battle present() {
  const auto scene = KvLib::GameSceneManager::Instance().Cur<BattleScene>();
  if (!scene) return {};
  const BattleSceneParam& param = *scene->sceneParam;
  return {
      .mapName = param.MapName,
      .sort = static_cast<int32_t>(param.BattleSort),
      .running = battleState().IsInBattle,
      .surprise = BattleManager::Instance().EnterMode == GameBattle::EnterMode::SurpriseAttack,
      .pvp = param.BattleMode == BattleModeType::PVP || param.BattleMode == BattleModeType::PVEForPVP,
      .replay = RecordFactory::IsRecording(),
      .stage = BattleData::Instance().Defender->TargetPVEListID,
  };
}

}  // namespace

void startFieldServices() {
  BattleHooks& city = battleHooks();
  BattleManager& manager = BattleManager::Instance();
  city.battle = present;
  city.joinBattle = [&manager](BuildingInfo& building) { manager.AddBuilding(building); };
  city.fightGateWall = [&manager](Ref<Object> segment) { manager.AddEnemysWall(segment); };
  city.enterCastle = [&manager] { manager.OutCityPlayerEnterCastle(); };
  city.beginCastleStage = [&manager] { manager.SwitchToCastleStage(); };
  city.defendersLeave = [&manager] { manager.OutCityEnemyEnterBattle(false); };
  city.showSkip = [](bool show) { battleScreen().ShowSkipButton(show); };
  city.gateIsBroken = [] {
    BattleManager::HideGate();
    GameBattle::GateBreakCutscene::GateBreakOver();
  };
}

}  // namespace Ostra
