#include "scenes/HotScene.h"

#include "world/World.h"

namespace Ostra {

HotScene::HotScene(HotObject instance) : HotProxy(std::move(instance)) {
  onLoadFinished_ += {this, &HotScene::handleOnLoadFinished};
}

std::shared_ptr<KvLib::SceneLoaderBase> HotScene::SceneLoader() const {
  const Value loader = readProperty(sceneLoader_);
  if (!loader) return nullptr;
  if (loader.is<std::shared_ptr<HotObject>>()) return std::make_shared<ScriptedSceneLoader>(loader.held<HotObject>());
  return loader.as<std::shared_ptr<KvLib::SceneLoaderBase>>();
}

ScriptedSceneLoader::ScriptedSceneLoader(HotObject instance) : task_(std::move(instance)) {
  onLoadOstraSceneFinished_ += {this, &ScriptedSceneLoader::ostraSceneFinished};
}

void ScriptedSceneLoader::start() try {
  lastProgress_ = World::current().clock.exactUnscaledTime();
  task_.Start(true);
} catch (const std::exception& error) {
  giveUp(error.what());
}

void ScriptedSceneLoader::work() try {
  using enum Progress::ProgressItemStatus;
  const Progress::ProgressItemStatus status = task_.Status();
  if (status == Finished) return finish();
  if (status > Finished) return giveUp("it was stopped");

  const double now = World::current().clock.exactUnscaledTime();
  if (changeProgress(task_.Progress())) lastProgress_ = now;
  if (now - lastProgress_ > kPatience) giveUp(fmt::format("no progress for {} seconds", kPatience));
} catch (const std::exception& error) {
  giveUp(error.what());
}

void ScriptedSceneLoader::Stop() {
  // The script's task is stopped before SceneLoaderBase::Stop raises its event, because a listener of this event may
  // switch to another scene.
  EventHelper::Do([this] { task_.Stop(); });
  SceneLoaderBase::Stop();
}

void ScriptedSceneLoader::giveUp(std::string_view why) {
  EventHelper::DoException("The loader {} of a scene has failed: {}", task_.instance().TypeFullName(), why);
  Stop();
}

const ProxyInterfaceRegistration<KvLib::IGameSceneBase> kSceneProxies;

}  // namespace Ostra
