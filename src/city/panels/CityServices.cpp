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
#include "state/CityHandOvers.h"
#include "tables/ExcelData.h"
#include "tables/GotoTableItem.h"
#include "town/PlayerScene.h"
#include "ui/Screens.h"
#include "world/Log.h"

namespace Ostra {

namespace {

// So far only to screens.
void goTo(const std::string& id) {
  constexpr int32_t kScreen = 2;
  const GotoTableItem* const way = ExcelData::GetGotoTableItem(id);
  if (!way) return;  // it was reported
  if (way->Type != kScreen) return Log::error("There is no way yet by the row {} of the table Goto", id);
  screens().Show(way->Param1);
}

}  // namespace

void startCityServices() {
  cityHandOvers().goTo = &goTo;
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
