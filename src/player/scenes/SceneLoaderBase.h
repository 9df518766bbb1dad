#pragma once

#include <memory>
#include <string>

#include "core/Progress.h"

namespace Ostra {

struct SceneLoad;

namespace KvLib {

// Loads the assets of a scene while an animation covers the screen.
class SceneLoaderBase : public Progress::ProgressItemBase {
public:
  Event<> OnLoadOstraSceneFinished;  // the engine's scene is loaded; more assets may follow

protected:
  void ostraSceneFinished();
  void finish() { setProgress(ProgressMaxValue); }
};

// Loads only the engine's scene, which is a template in Scenes/, and no further assets.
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
