#include "town/PlayerScene.h"

#include "account/PlayerInfo.h"
#include "camera/CameraMove.h"
#include "core/EventHelper.h"
#include "core/RunTimer.h"
#include "ground/GameMapRoot.h"
#include "scenes/GameSceneManager.h"
#include "scenes/GameScenes.h"
#include "tables/TableHelper.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingMenu.h"
#include "town/GameMapManager.h"
#include "town/MapRawDataSceneLoader.h"
#include "ui/UIManager.h"

namespace Ostra {

using KvLib::GameSceneAfterAnimEndCameraAnimType;

Global<Event<Ref<Object>>> PlayerScene::OnOpened;

void PlayerScene::Enter(const PlayerSceneParam& param) {
  KvLib::GameSceneManager::Instance().LoadScene<PlayerScene>(std::make_shared<PlayerSceneParam>(param));
}

void PlayerScene::init(const Value& objParam) {
  if (objParam.is<std::shared_ptr<PlayerSceneParam>>()) param_ = *objParam.as<std::shared_ptr<PlayerSceneParam>>();
  if (objParam.is<bool>()) param_.InInternal = objParam.as<bool>();
  ground().InInternal = param_.InInternal;
  if (param_.InInternal) cameraAnimType_ = GameSceneAfterAnimEndCameraAnimType::None;
  sceneLoader = std::make_shared<MapRawDataSceneLoader>(MapRawDataSceneLoader::Map{
      .sceneName = OstraSceneNames::GameMap,
      .mapName = "Map1",
      .wallTextureName = TableHelper::GetWallTextureName(PlayerInfo::Pd().Title()),
      .mapGridInfoName = "map_grid_01",
      .contents = PlayerInfo::Instance().MapRawData(),
  });
}

void PlayerScene::load() {
  KvLib::UIManager::Instance().Show(param_.InInternal ? "Panel_InternalView" : "Panel_PlayerMainView");
  RunTimer::Instance().start(open());
}

// A little each frame, so that the flight into the city stays smooth.
Routine PlayerScene::open() {
  const Ref<GameMapRoot> map = GameMapRoot::Instance();
  if (!map || !map->BuildRoot) co_return;
  Object& buildings = *map->BuildRoot;
  if (!buildings.component<BuildingBuilder>()) buildings.add<BuildingBuilder>();
  co_await nextFrame();
  if (const Ref<CameraMove> camera = CameraMove::Instance()) camera->UpdateBattleStage();
  co_await nextFrame();
  KvLib::UIManager::Instance().Show("Panel_BloodController");
  EventHelper::Do(*OnOpened, buildings);
  co_await nextFrame();
  KvLib::UIManager::Instance().Show("Panel_BuildMessage");
  if (const Ref<BuildingMenu> menu = BuildingMenu::Instance()) menu->SetActive(false);
  BuildingBuilder::Instance()->EnableAction(true);  // a building that is tapped now finds its menu
}

void PlayerScene::exit() {
  if (GameMapManager::Instance().IsLoad()) GameMapManager::Instance().Dispose();
}

const Described<PlayerScene, KvLib::GameSceneBase> kPlayerScene = {};

}  // namespace Ostra
