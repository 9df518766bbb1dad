#pragma once

#include "core/EventHelper.h"
#include "hotscript/ManagerProxies.h"
#include "scenes/GameSceneBase.h"

namespace Ostra {

// A scene of the module, as the client's own ones. Its SceneLoader is one of the client, or a task of the module that
// also has the event OnLoadOstraSceneFinished. It raises its event with itself: self.OnLoadFinished(self).
class HotScene : public HotProxy, public KvLib::IGameSceneBase, public Bindable {
public:
  explicit HotScene(HotObject instance);
  KvLib::GameSceneType SceneType() const override { return ask(sceneType_); }
  std::string MusicName() const override { return ask(musicName_); }
  std::shared_ptr<KvLib::SceneLoaderBase> SceneLoader() const override;
  KvLib::GameSceneAfterAnimEndCameraAnimType CameraAnimType() const override { return ask(cameraAnimType_); }
  bool IsLoad() const override { return ask(isLoad_); }

  void Init(const Value& objParam) override { init_(objParam); }
  void LoadScene() override { loadScene_(); }
  void Load() override { load_(); }
  void Exit() override { exit_(); }

private:
  // These are asked in the middle of a switch, which has to go on: a fault is reported, and the answer is the default.
  template <class T>
  static T ask(const HotProperty<T>& property) {
    T answer{};
    EventHelper::Do([&] { answer = property(); });
    return answer;
  }
  void handleOnLoadFinished(HotObject) { OnLoadFinished(*this); }

  HotProperty<KvLib::GameSceneType> sceneType_{this, "SceneType"};
  HotProperty<std::string> musicName_{this, "MusicName"};
  HotProperty<Value> sceneLoader_{this, "SceneLoader"};
  HotProperty<KvLib::GameSceneAfterAnimEndCameraAnimType> cameraAnimType_{this, "CameraAnimType"};
  HotProperty<bool> isLoad_{this, "IsLoad"};
  HotEvent<HotObject> onLoadFinished_{this, "OnLoadFinished"};
  HotMethod<void(Value)> init_{this, "Init"};
  HotMethod<void()> loadScene_{this, "LoadScene"}, load_{this, "Load"}, exit_{this, "Exit"};
};

// Runs a loader of the module. One that doesn't get on for a while is given up.
class HotSceneLoader : public KvLib::SceneLoaderBase {
public:
  static constexpr double kPatience = 30;  // seconds

  explicit HotSceneLoader(HotObject instance);
  void Stop() override;

protected:
  void start() override;
  void work() override;

private:
  void giveUp(std::string_view why);

  HotProgressItem task_;
  HotEvent<> onLoadOstraSceneFinished_{&task_, "OnLoadOstraSceneFinished"};
  double lastProgress_ = 0;  // when that was
};

}  // namespace Ostra
