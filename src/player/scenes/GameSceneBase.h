#pragma once

#include <memory>
#include <optional>
#include <string>

#include "net/messages/GameSceneType.h"
#include "scenes/SceneLoaderBase.h"
#include "values/Value.h"

namespace Ostra::KvLib {

enum class GameSceneAfterAnimEndCameraAnimType : int32_t { None, Normal };  // Normal: the camera plays its opening shot

// What fills the screen: the login, the city, a battle. GameSceneManager calls Init, LoadScene, Load and Exit, in this
// order.
class IGameSceneBase {
public:
  virtual ~IGameSceneBase() = default;
  virtual GameSceneType SceneType() const = 0;
  virtual std::string MusicName() const = 0;                         // empty: silence
  virtual std::shared_ptr<SceneLoaderBase> SceneLoader() const = 0;  // none: there is nothing to load
  virtual GameSceneAfterAnimEndCameraAnimType CameraAnimType() const = 0;
  virtual bool IsLoad() const = 0;

  virtual void Init(const Value& objParam) = 0;  // the screen is covered, the scene before is gone
  virtual void LoadScene() = 0;                  // the engine's scene is there
  virtual void Load() = 0;                       // everything is, and the screen is free
  virtual void Exit() = 0;

  Event<IGameSceneBase&> OnLoadFinished;
};

// Base of the client's own scenes, which fill in the hooks.
class GameSceneBase : public IGameSceneBase, public Bindable {
public:
  std::string MusicName() const override { return {}; }
  std::shared_ptr<SceneLoaderBase> SceneLoader() const override { return sceneLoader; }
  GameSceneAfterAnimEndCameraAnimType CameraAnimType() const override { return {}; }
  bool IsLoad() const override { return isLoad_; }
  virtual std::optional<float> Hour() const { return {}; }  // by whose light it is seen; none: by that of now

  void Init(const Value& objParam) override { init(objParam); }
  void LoadScene() override { loadScene(); }
  void Load() override;
  void Exit() override;  // its hook is skipped when the scene was never loaded

protected:
  virtual void init(const Value& objParam) {}  // makes the loader
  virtual void loadScene() {}
  virtual void load() {}
  virtual void exit() {}
  virtual void onUpdate() {}       // each frame while it is loaded
  virtual void onFixedUpdate() {}  // each frame too, after onUpdate

  std::shared_ptr<SceneLoaderBase> sceneLoader;

private:
  bool isLoad_ = false;
};

}  // namespace Ostra::KvLib
