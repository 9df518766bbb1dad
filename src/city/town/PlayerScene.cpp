#include "town/PlayerScene.h"

#include "account/PlayerInfo.h"
#include "ground/Ground.h"
#include "scenes/GameSceneManager.h"
#include "scenes/GameScenes.h"
#include "tables/TableHelper.h"
#include "town/GameMapManager.h"
#include "town/MapRawDataSceneLoader.h"
#include "ui/UIManager.h"

namespace Ostra {

using KvLib::GameSceneAfterAnimEndCameraAnimType;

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
}

void PlayerScene::exit() {
  if (GameMapManager::Instance().IsLoad()) GameMapManager::Instance().Dispose();
}

const Described<PlayerScene, KvLib::GameSceneBase> kPlayerScene = {};

}  // namespace Ostra
