#include "panels/CityServices.h"

#include "account/PlayerInfo.h"
#include "assets/AssetItemManagers.h"
#include "camera/CameraShots.h"
#include "ground/BuildingLookup.h"
#include "overlays/BuildTopUIManage.h"
#include "overlays/Panel_BloodControllerFollowObject.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "overlays/PaoPaoManager.h"
#include "panels/TopUnit.h"
#include "scenes/SceneHooks.h"
#include "state/CityHooks.h"
#include "town/BuildingObjects.h"
#include "town/PlayerScene.h"

namespace Ostra {

void startCityServices() {
  TopUnit::Listen();
  sceneHooks().placeCamera = &CameraShots::PrepareScene;
  sceneHooks().openingShot = &CameraShots::PlayOpeningShot;
  sceneHooks().isIndoors = [] { return ground().InInternal; };
  sceneHooks().cityScene = [] { return std::make_shared<PlayerScene>(); };
  GroundHooks& onGround = groundHooks();
  onGround.find = [](int64_t guid) { return BuildingObjects::Get(guid); };
  onGround.show = [](const auto& record, bool takesCells) {
    return BuildingObjects::CreateBuilding(record, takesCells);
  };
  onGround.create = [](const auto& tid, const auto& key, int64_t guid, const auto& listId) {
    return listId.empty() ? BuildingObjects::CreateBuilding(tid, key, guid)
                          : BuildingObjects::CreateMonsterBuilding(listId, key, guid);
  };
  onGround.createObstacle = &BuildingObjects::CreateObstacle;
  onGround.createDecorate = &BuildingObjects::CreateDecorate;
  onGround.remove = [](int64_t guid) { return BuildingObjects::RemoveBuilding(guid); };
  UnitBar::make() = &Panel_BloodControllerScript::AddBar;
  *PlayerScene::OnOpened += [](Ref<Object> buildings) {
    if (!buildings->component<BuildTopUIManage>()) buildings->add<BuildTopUIManage>();
    if (!PlayerInfo::Instance().IsMyCity()) return;
    const Ref<Object> bubbles = instantiate(*AssetItemManager_ScenePrefab::Instance().GetAssetItem("PaoPao"));
    bubbles->name = "PaoPaoManager";
    bubbles->component<PaoPaoManager>()->Init();
  };
}

}  // namespace Ostra
