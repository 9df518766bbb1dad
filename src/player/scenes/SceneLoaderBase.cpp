#include "scenes/SceneLoaderBase.h"

#include "core/EventHelper.h"
#include "objects/Scenes.h"
#include "world/Global.h"

namespace Ostra::KvLib {

void SceneLoaderBase::ostraSceneFinished() { EventHelper::Do(OnLoadOstraSceneFinished); }

void NormalSceneLoader::start() { loadSceneOperation_ = service<Scenes>().load(SceneName); }

void NormalSceneLoader::work() {
  if (!loadSceneOperation_->done) return setProgress(loadSceneOperation_->progress);
  ostraSceneFinished();  // first, because the scene switch continues as soon as the task finishes
  finish();
}

}  // namespace Ostra::KvLib
