#include "camera/CameraMove.h"
#include "core/GameConfigManager.h"
#include "core/KvEventManager.h"
#include "ground/CurrentScene.h"
#include "ground/Gates.h"
#include "objects/Scenes.h"
#include "scenes/GameSceneManager.h"
#include "scenes/GameScenes.h"
#include "state/BattleHooks.h"
#include "tables/ExamineTableItem.h"
#include "tables/ExcelData.h"
#include "tables/PVE_Challenge_MissionTableItem.h"
#include "tables/PVE_LEVELTableItem.h"
#include "tables/PlunderStageTableItem.h"
#include "tables/QuestStageTableItem.h"
#include "tables/StageEventTableItem.h"
#include "tables/StageTableItem.h"

// CameraMove: chooses the template with the limits for each scene.
namespace Ostra {

using KvLib::GameSceneType;

namespace {

const std::string kFolder = "CameraPrefab/", kLimits = kFolder + "CameraMoveLimitParam_";

// Returns the name of the template with the camera limits for the unlocked terraces of a city. Empty: no terrace is
// unlocked.
std::string limitsOfLayers(const std::string& limits) {
  const int32_t open = std::min(Gates::GetGateWallUnlockState(), 3);
  return open >= 1 ? kLimits + limits + std::to_string(open) : std::string();
}

// Returns the name of the camera template in the table row of a stage. Empty: there is no row, or it names no template.
std::string cameraOfStage(GameSceneType scene, const std::string& id) {
  const ExcelData& tables = ExcelData::Instance();
  switch (scene) {
    case GameSceneType::PlunderMonsterScene:
      if (tables.HasPlunderStageListID(id)) return tables.GetPlunderStageTableItem(id)->Camera;
      break;
    case GameSceneType::PveScene:
      if (tables.HasPVE_LEVELListID(id)) return tables.GetPVE_LEVELTableItem(id)->camera;
      break;
    case GameSceneType::WorldMapStagePveScene:
    case GameSceneType::GuideBattleScene:
      if (tables.HasStageListID(id)) return tables.GetStageTableItem(id)->camera;
      break;
    case GameSceneType::MissionEventStagePveScene:
      if (tables.HasStageEventListID(id)) return tables.GetStageEventTableItem(id)->camera;
      break;
    case GameSceneType::ZivozideThreeArmyPveScene:
      if (tables.HasPVE_Challenge_MissionListID(id)) return tables.GetPVE_Challenge_MissionTableItem(id)->camera;
      break;
    case GameSceneType::EventStagePevScene:
      if (tables.HasQuestStageListID(id)) return tables.GetQuestStageTableItem(id)->camera;
      break;
    case GameSceneType::MajiaPveScene:
      if (tables.HasExamineListID(id)) return tables.GetExamineTableItem(id)->camera;
      break;
    default: break;
  }
  return {};
}

}  // namespace

std::string CameraMove::limitsOfStage() const {
  const BattleHooks::Battle battle = battleHooks().battle();
  const std::string named = cameraOfStage(CurrentScene::scene_status(), battle.stage);
  if (!named.empty()) return kFolder + named;
  if (service<Scenes>().active() == OstraSceneNames::PveScene_jjc || battle.mapName == "Map2")
    return kLimits + "pve_Map3";
  for (const char* map : {"Map3", "Map4", "Map5", "Map6"})
    if (battle.mapName == map) return kLimits + "pve_" + map;
  return kLimits + "survey_castle";
}

void CameraMove::LoadLimits(const std::string& name) { limit_->InitCamera(kLimits + name); }

bool CameraMove::IsChengmenAndAnim() const {
  const Ref<ICityGate> gate = Gates::ChengmenGroup();
  return gate && gate->GetGatePos() && !gate->IsGateBreak() && !battleHooks().battle().surprise && !gate->Is_skip();
}

void CameraMove::SetGateCameraPos() {
  ResetToDefaultCamera();
  const Ref<ICityGate> gate = Gates::ChengmenGroup();
  if (!gate || !gate->GetGatePos() || Gates::IsGateBrake()) return battleHooks().gateIsBroken();
  const CameraMoveParam::BezierPath& view = m_param->pathGateBreak.paths.at(0);
  cameraTransform().setLocalPosition(view.points.at(0));
  cameraTransform().setLocalAngles(view.rotations.at(0));
  ActionEnable(false);
}

void CameraMove::UpdateBattleStage() {
  const GameSceneType scene = CurrentScene::scene_status();
  const auto choose = [&]() -> std::string {
    switch (scene) {
      case GameSceneType::PlayerScene:
        if (GameConfigManager::IsGameEditor()) return kLimits + "player_all_layer_3";
        if (ground().InInternal) return kLimits + "internal";
        if (ground().BuildingList.empty()) return kLimits + "player_all_layer_1";
        return limitsOfLayers("player_castle_layer_");
      case GameSceneType::MapGridEditScene: return kLimits + "edit";
      case GameSceneType::ClanScene: return kLimits + "clan";
      case GameSceneType::Arena: return kLimits + "yezhan";
      case GameSceneType::PerformingScene: return kLimits + "performing";
      case GameSceneType::PlunderScene:
      case GameSceneType::PlunderRecordScene:
      case GameSceneType::CityBattleScene:
      case GameSceneType::ExpeditionScene:
      case GameSceneType::DuelBattleScene:
        return IsChengmenAndAnim() ? kLimits + "survey_all" : limitsOfLayers("survey_castle_");
      default: return CurrentScene::CurBattleType() == BattleType::None ? kLimits + "survey_castle" : limitsOfStage();
    }
  };
  if (const std::string chosen = choose(); !chosen.empty()) LimitPrefabPath = chosen;
  if (scene == GameSceneType::ClanScene) TargetCamera->fieldOfView = 35;
  if (!limit_) return;

  limit_->InitCamera(LimitPrefabPath);
  constexpr GameSceneType kAttacks[] = {GameSceneType::PlunderScene, GameSceneType::DuelBattleScene,
      GameSceneType::CityBattleScene, GameSceneType::ExpeditionScene};
  if (!IsChengmenAndAnim()) return;
  if (std::ranges::count(kAttacks, scene)) return SetGateCameraPos();
  if (scene != GameSceneType::PlunderRecordScene) return;
  if (Gates::IsGateBrake()) return SetGateCameraPos();  // opens the gate, as in the raid
  const CameraMoveParam::BezierPath& gate = m_param->startAnimGateCity_1.bezierPath.at(0).paths.at(0);
  cameraTransform().setLocalPosition(gate.points.at(0));
  cameraTransform().setLocalAngles(gate.rotations.at(0));
}

void CameraMove::ChooseCityLimits() {
  if (const std::string chosen = limitsOfLayers("player_castle_layer_"); !chosen.empty()) LimitPrefabPath = chosen;
}

// Loads the new limits and zooms to the distance for placing buildings. Then moves the camera back to the ground that
// was in the middle of the screen.
void CameraMove::loadLimitsAndRecentre() {
  const vec3 center = GetScreenCenter();
  limit_->InitCamera(LimitPrefabPath);
  ZoomTo(m_param->buildZoomDistance);
  CenterTarget(center, {});
}

void CameraMove::SwitchCamera(const std::string& build) {
  LimitPrefabPath = kFolder + build;
  loadLimitsAndRecentre();
}

void CameraMove::SwitchBuildCamera(bool build) {
  if (build == isBuildCamera_) return;
  isBuildCamera_ = build;
  SwitchCamera("CameraMoveLimitParam_build");
}

void CameraMove::SwitchCameraSetting() {
  const auto& presets = m_param->presetCameras;
  if (++curCameraSettingIndex_ >= std::ssize(presets)) return ResetCameraSetting();
  const CameraMoveParam::CameraSetting& preset = presets[static_cast<size_t>(curCameraSettingIndex_)];
  SetPosition(preset.position);
  SetRotation(preset.rotation);
  ActionEnable(false);
}

void CameraMove::ResetCameraSetting() {
  curCameraSettingIndex_ = -1;
  limit_->InitCamera(LimitPrefabPath);
  ActionEnable(true);
}

void CameraMove::SetPrologue() {
  ActionEnable(true);
  LoadLimits("prologue_2");
}

void CameraMove::SetPrologueThird() {
  KvEventManager::Inst().CallEvent("BattleScene.EnableEvent", {false});
  ActionEnable(true);
  LoadLimits("prologue_4");
}

}  // namespace Ostra
