#pragma once

#include "core/EventHelper.h"
#include "hotscript/ManagerProxies.h"
#include "scenes/GameSceneBase.h"

namespace Ostra {

// A scene that is defined by the script module. Its property SceneLoader is nil, one of the client's loaders, or an
// object of the module with the members of IProgressItemBase and the event OnLoadOstraSceneFinished. When the module's
// scene raises an event, it must pass itself: self.OnLoadFinished(self).
class HotScene : public HotProxy, public KvLib::IGameSceneBase, public CallbackReceiver {
public:
  explicit HotScene(HotObject instance);
  KvLib::GameSceneType SceneType() const override { return readProperty(sceneType_); }
  std::string MusicName() const override { return readProperty(musicName_); }
  std::shared_ptr<KvLib::SceneLoaderBase> SceneLoader() const override;
  KvLib::GameSceneAfterAnimEndCameraAnimType CameraAnimType() const override { return readProperty(cameraAnimType_); }
  bool IsLoad() const override { return readProperty(isLoad_); }

  void Init(const Value& objParam) override { init_(objParam); }
  void LoadScene() override { loadScene_(); }
  void Load() override { load_(); }
  void Exit() override { exit_(); }

private:
  // Reads a property of the module's scene. If that fails, reports the exception and returns the default value, so that
  // the scene switch continues.
  template <class T>
  static T readProperty(const ScriptObjectProperty<T>& property) {
    T answer{};
    EventHelper::Do([&] { answer = property(); });
    return answer;
  }
  void handleOnLoadFinished(HotObject) { OnLoadFinished(*this); }

  ScriptObjectProperty<KvLib::GameSceneType> sceneType_{this, "SceneType"};
  ScriptObjectProperty<std::string> musicName_{this, "MusicName"};
  ScriptObjectProperty<Value> sceneLoader_{this, "SceneLoader"};
  ScriptObjectProperty<KvLib::GameSceneAfterAnimEndCameraAnimType> cameraAnimType_{this, "CameraAnimType"};
  ScriptObjectProperty<bool> isLoad_{this, "IsLoad"};
  ScriptObjectEvent<HotObject> onLoadFinished_{this, "OnLoadFinished"};
  ScriptObjectMethod<void(Value)> init_{this, "Init"};
  ScriptObjectMethod<void()> loadScene_{this, "LoadScene"}, load_{this, "Load"}, exit_{this, "Exit"};
};

// Runs a loader of the script module. If the loader makes no progress for kPatience, it is cancelled.
class ScriptedSceneLoader : public KvLib::SceneLoaderBase {
public:
  static constexpr double kPatience = 30;  // seconds without progress until a loader is cancelled

  explicit ScriptedSceneLoader(HotObject instance);
  void Stop() override;

protected:
  void start() override;
  void work() override;

private:
  void giveUp(std::string_view why);

  HotProgressTask task_;
  ScriptObjectEvent<> onLoadOstraSceneFinished_{&task_, "OnLoadOstraSceneFinished"};
  double lastProgress_ = 0;  // time of the last progress
};

}  // namespace Ostra
