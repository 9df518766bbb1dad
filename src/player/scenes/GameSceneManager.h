#pragma once

#include <deque>

#include "core/Singletons.h"
#include "scenes/GameSceneBase.h"
#include "ui/SwitchSceneAnim.h"

namespace Ostra::KvLib {

enum class LoadGameSceneStatus { None, Loading, LoadFinished };

// Switches between scenes behind an animation. Example:
//
//   GameSceneManager::Instance().LoadScene<PlayerScene>();
//
// A switch that is requested during another one starts after its end.
class GameSceneManager : public Singleton<GameSceneManager>, public CallbackReceiver {
public:
  using Scene = std::shared_ptr<IGameSceneBase>;
  using AnimType = SwitchSceneAnim::SwitchSceneAnimType;
  static constexpr AnimType kClouds = AnimType::SwitchSceneAnim_Clouds, kHeroes = AnimType::SwitchSceneAnim_UseHeros;

  void LoadScene2(Scene gameScene, AnimType animType, Value animParam = {}, Value sceneParam = {});
  // If there is no scene class for the type, logs an error and returns null.
  Scene LoadScene2(GameSceneType gameSceneType, AnimType animType, Value animParam = {}, Value sceneParam = {});
  template <class T>
  std::shared_ptr<T> LoadScene2(AnimType animType, Value animParam = {}, Value sceneParam = {}) {
    auto scene = std::make_shared<T>();
    LoadScene2(scene, animType, std::move(animParam), std::move(sceneParam));
    return scene;
  }
  template <class T>
  std::shared_ptr<T> LoadScene(Value sceneParam = {}) {
    return LoadScene2<T>(kClouds, {}, std::move(sceneParam));
  }
  void LoadHotScene(const std::string& fullName, AnimType animType, Value animParam = {}, Value sceneParam = {});
  void LoadHotScene(const std::string& fullName, Value sceneParam = {}) {
    LoadHotScene(fullName, kClouds, {}, std::move(sceneParam));
  }
  void DestoryScene();  // ends the current scene without a new one

  const Scene& CurScene() const { return curScene_; }
  template <class T>
  std::shared_ptr<T> Cur() const {
    return std::dynamic_pointer_cast<T>(curScene_);
  }
  GameSceneType CurSceneType() const { return curScene_ ? curScene_->SceneType() : GameSceneType::None; }
  GameSceneType PreviousSceneType() const { return previousSceneType_; }
  LoadGameSceneStatus Status() const { return status_; }

  Event<GameSceneType> OnLoadFinished;

private:
  struct SceneSwitch {
    Scene scene;
    AnimType animType = {};
    Value animParam, sceneParam;
  };
  enum class Phase { Covering, Loading, Loaded };

  void beginNext();
  void handleCovered();
  void exitCurrentScene();
  void load(const std::shared_ptr<SceneLoaderBase>& loader);
  void handleLoaded();
  void handleLoadFailed();
  void handleAnimationEnded();
  bool hasOpeningShot() const;
  void playOpeningShot();
  void finish();

  Scene curScene_;
  GameSceneType previousSceneType_ = GameSceneType::None;
  LoadGameSceneStatus status_ = LoadGameSceneStatus::None;

  std::deque<SceneSwitch> waiting_;
  SceneSwitch running_;
  SceneSwitch lastSwitch_;  // the last completed switch; repeated if a new scene can't be loaded
  bool triedFirstScene_ = false, hasFailed_ = false;
  Phase phase_ = Phase::Covering;
  bool isAnimationOver_ = false;
};

}  // namespace Ostra::KvLib
