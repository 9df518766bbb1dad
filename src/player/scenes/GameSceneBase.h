#pragma once

#include <memory>
#include <optional>
#include <string>

#include "net/messages/GameSceneType.h"
#include "scenes/SceneLoaderBase.h"
#include "values/Value.h"

namespace Ostra::KvLib {

// How the camera moves before a scene starts. None: it doesn't move. Normal: it plays the scene's opening shot, such as
// a flight over the city, if there is one.
enum class GameSceneAfterAnimEndCameraAnimType : int32_t { None, Normal };

// A scene of the game, such as the login, the city or a battle. GameSceneManager calls Init, LoadScene, Load and Exit
// in this order.
class IGameSceneBase {
public:
  virtual ~IGameSceneBase() = default;
  virtual GameSceneType SceneType() const = 0;
  virtual std::string MusicName() const = 0;                         // empty: no music
  virtual std::shared_ptr<SceneLoaderBase> SceneLoader() const = 0;  // null: nothing has to be loaded
  virtual GameSceneAfterAnimEndCameraAnimType CameraAnimType() const = 0;
  virtual bool IsLoad() const = 0;

  virtual void Init(const Value& objParam) = 0;  // called when the screen is covered and the previous scene has ended
  virtual void LoadScene() = 0;                  // called when the engine's scene is loaded
  virtual void Load() = 0;                       // called when everything is loaded and the opening shot is over
  virtual void Exit() = 0;

  Event<IGameSceneBase&> OnLoadFinished;
};

// Base of the client's own scenes. They override the virtual functions below.
class GameSceneBase : public IGameSceneBase, public CallbackReceiver {
public:
  std::string MusicName() const override { return {}; }
  std::shared_ptr<SceneLoaderBase> SceneLoader() const override { return sceneLoader; }
  GameSceneAfterAnimEndCameraAnimType CameraAnimType() const override { return {}; }
  bool IsLoad() const override { return isLoad_; }
  virtual std::optional<float> Hour() const { return {}; }  // time of day for the light; none: the current time

  void Init(const Value& objParam) override { init(objParam); }
  void LoadScene() override { loadScene(); }
  void Load() override;
  void Exit() override;  // calls exit() if the scene was loaded

protected:
  virtual void init(const Value& objParam) {}  // assigns `sceneLoader`, unless nothing has to be loaded
  virtual void loadScene() {}
  virtual void load() {}
  virtual void exit() {}
  virtual void onUpdate() {}       // called each frame while the scene is loaded
  virtual void onFixedUpdate() {}  // called each frame after onUpdate, not at fixed intervals

  std::shared_ptr<SceneLoaderBase> sceneLoader;

private:
  bool isLoad_ = false;
};

}  // namespace Ostra::KvLib
