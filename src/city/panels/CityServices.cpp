#include "panels/CityServices.h"

#include "account/PlayerInfo.h"
#include "assets/AssetItemManagers.h"
#include "camera/CameraShots.h"
#include "ground/Ground.h"
#include "overlays/BuildTopUIManage.h"
#include "overlays/Panel_BloodControllerFollowObject.h"
#include "overlays/Panel_BloodControllerScript.h"
#include "panels/TopUnit.h"
#include "scenes/SceneHandOvers.h"
#include "town/PlayerScene.h"

namespace Ostra {

void startCityServices() {
  TopUnit::Listen();
  sceneHandOvers().placeCamera = &CameraShots::PrepareScene;
  sceneHandOvers().openingShot = &CameraShots::PlayOpeningShot;
  sceneHandOvers().isIndoors = [] { return ground().InInternal; };
  sceneHandOvers().cityScene = [] { return std::make_shared<PlayerScene>(); };
  UnitBar::make() = &Panel_BloodControllerScript::AddBar;
  *PlayerScene::OnOpened += [](Ref<Object> buildings) {
    if (!buildings->component<BuildTopUIManage>()) buildings->add<BuildTopUIManage>();
    if (PlayerInfo::Instance().IsMyCity())
      instantiate(*AssetItemManager_ScenePrefab::Instance().GetAssetItem("PaoPao"), buildings);
  };
}

}  // namespace Ostra
