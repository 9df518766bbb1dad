#include "town/MapRawDataSceneLoader.h"

#include "account/PlayerInfo.h"
#include "core/EventHelper.h"
#include "ground/CurrentScene.h"
#include "ground/GameSceneHelper.h"
#include "ground/SceneHoldAreaDrawer.h"
#include "objects/Scenes.h"
#include "scenes/GameScenes.h"
#include "state/PlayerData.h"
#include "tables/TableHelper.h"
#include "town/GameMapManager.h"

namespace Ostra {

namespace {

constexpr float kThird = 1 / 3.f;  // the scene, the map and the additional steps have equal shares of the progress

}  // namespace

MapRawDataSceneLoader::Map MapRawDataSceneLoader::OfCity() {
  return {
      .sceneName = OstraSceneNames::GameMap,
      .mapName = "Map1",
      .wallTextureName = TableHelper::GetWallTextureName(player().Title()),
      .mapGridInfoName = "map_grid_01",
      .contents = PlayerInfo::Instance().MapRawData(),
  };
}

void MapRawDataSceneLoader::start() { scene_ = service<Scenes>().load(map_.sceneName); }

void MapRawDataSceneLoader::work() {
  if (isMapFinished_ && extraLoadDone_ >= extraLoad_.size()) return finish();
  if (!scene_) return;
  if (!scene_->done) return setProgress(scene_->progress * kThird);
  scene_ = nullptr;
  loadMap();
}

void MapRawDataSceneLoader::loadMap() {
  const auto self = std::static_pointer_cast<MapRawDataSceneLoader>(shared_from_this());
  GameMapManager::Instance().Load({
      .mapName = map_.mapName,
      .wallTextureName = map_.wallTextureName,
      .mapGridInfoName = map_.mapGridInfoName,
      .mapRawData = map_.contents,
      .onLoadProgressChange = [self](float progress) { self->setProgress((1 + progress) * kThird); },
      .onLoadFinished = [self] { self->handleMapFinished(); },
  });
  ostraSceneFinished();
}

void MapRawDataSceneLoader::ExtraLoadProgress(float progress) {
  constexpr float kAlmost = 0.99f;  // below 1, because only ExtraLoadDone completes the progress
  changeProgress((2 + std::min(progress, kAlmost)) * kThird);
}

void MapRawDataSceneLoader::handleMapFinished() {
  EventHelper::Do(OnMapFinished);
  GameSceneHelper::Instance()->OnLoad();
  if (const auto scene = CurrentScene::scene_status();
      scene == KvLib::GameSceneType::PlayerScene || scene == KvLib::GameSceneType::ClanScene) {
    SceneHoldAreaDrawer::CityHoldDrawer()->Hide();
    SceneHoldAreaDrawer::CityHoldDrawerPutHero()->Hide();
  }
  isMapFinished_ = true;
  for (const Callback<>& step : extraLoad_) EventHelper::Do(step);
}

using Map = MapRawDataSceneLoader::Map;
const MemberTable<Map> kMap =
    Members<&Map::sceneName, &Map::mapName, &Map::wallTextureName, &Map::mapGridInfoName, &Map::contents>{};

// For scenes of the script module that show a city: self.SceneLoader = native.MapRawDataSceneLoader.Of(map)
const MemberTable<MapRawDataSceneLoader> kMapRawDataSceneLoader = {
    Members<&MapRawDataSceneLoader::OfCity>{},
    {"Of",
        +[](Map map) -> std::shared_ptr<KvLib::SceneLoaderBase> {
          return std::make_shared<MapRawDataSceneLoader>(std::move(map));
        }},
};

}  // namespace Ostra
