#pragma once

#include <memory>
#include <string>

#include "core/Progress.h"

namespace Ostra {

struct SceneLoad;

namespace KvLib {

// Brings what a scene needs, behind the animation of the switch.
class SceneLoaderBase : public Progress::ProgressItemBase {
public:
  Event<> OnLoadOstraSceneFinished;  // the engine's scene is there; more may follow

protected:
  void ostraSceneFinished();
  void finish() { setProgress(ProgressMaxValue); }
};

// Loads one scene of the engine.
class NormalSceneLoader : public SceneLoaderBase {
public:
  explicit NormalSceneLoader(std::string sceneName) : SceneName(std::move(sceneName)) {}

  const std::string SceneName;

protected:
  void start() override;
  void work() override;

private:
  std::shared_ptr<const SceneLoad> loadSceneOperation_;
};

}  // namespace KvLib
}  // namespace Ostra
