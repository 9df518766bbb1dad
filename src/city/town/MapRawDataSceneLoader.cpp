#include "town/MapRawDataSceneLoader.h"

#include "core/EventHelper.h"
#include "objects/Scenes.h"
#include "town/GameMapManager.h"

namespace Ostra {

namespace {

constexpr float kThird = 1 / 3.f;  // the scene, the map, and the rest count the same

}  // namespace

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

void MapRawDataSceneLoader::handleMapFinished() {
  EventHelper::Do(OnMapFinished);
  isMapFinished_ = true;
  for (const Callback<>& step : extraLoad_) EventHelper::Do(step);
}

}  // namespace Ostra
