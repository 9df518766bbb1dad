#include "scenes/GameSceneManager.h"

#include "assets/ProgressItem_LoadAssetsAsync.h"
#include "assets/SoundManager.h"
#include "core/EventHelper.h"
#include "core/Reflection.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/HotScriptManager.h"
#include "hotscript/proxies/IHotScriptPlayerGuideManager.h"
#include "scenes/HotScene.h"
#include "scenes/SceneHooks.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

namespace Ostra::KvLib {

namespace {

void playMusic(const std::string& name) {
  if (name.empty()) return SoundManager::Instance().StopMusic();
  const auto loading = std::make_shared<ProgressItem_LoadAssetsAsync>(
      std::vector<NeedLoadAssetsItem>{{.AssetType = AssetType::Music, .FileNames = {name}}});
  loading->OnStatusChange += [name](IProgressItemBase& item) {
    if (item.Status() == Progress::ProgressItemStatus::Finished) SoundManager::Instance().PlayMusic(name, true);
  };
  loading->Start(true);
}

// The screen of the guide stays open while it leads a new player through several scenes.
std::vector<std::string> screensToKeep() {
  const auto& guide = HotScriptClassMapping::PlayerGuideManager;
  const bool isLeading = guide && guide->IsRunGuide() && !guide->IsFinishedPlayerGuide("4");
  return isLeading ? std::vector<std::string>{"Panel_PlayerGuide"} : std::vector<std::string>();
}

}  // namespace

void GameSceneManager::LoadScene2(Scene gameScene, AnimType animType, Value animParam, Value sceneParam) {
  World::current().clock.setTimeScale(1);  // a paused battle would also pause the animation between the scenes
  waiting_.push_back({std::move(gameScene), animType, std::move(animParam), std::move(sceneParam)});
  if (status_ != LoadGameSceneStatus::Loading) beginNext();
}

GameSceneManager::Scene GameSceneManager::LoadScene2(
    GameSceneType gameSceneType, AnimType animType, Value animParam, Value sceneParam) {
  if (gameSceneType == GameSceneType::None) {
    EventHelper::DoException("加载游戏场景为 None");
    return {};
  }
  const std::string name = EnumHelper::GetName(gameSceneType);
  const Type* type = Type::named(name);
  const std::shared_ptr<void> made = type ? type->make() : nullptr;
  void* part = made ? type->part(made.get(), typeOf<GameSceneBase>()) : nullptr;
  if (!part) {
    EventHelper::DoException("未找到类型为{}的游戏场景类", name);
    return {};
  }
  const Scene scene(made, static_cast<GameSceneBase*>(part));
  LoadScene2(scene, animType, std::move(animParam), std::move(sceneParam));
  return scene;
}

void GameSceneManager::LoadHotScene(const std::string& fullName, AnimType animType, Value animParam, Value sceneParam) {
  const Scene scene = HotScriptManager::Instance().InstantiateObject<IGameSceneBase>(fullName);
  if (!scene) return EventHelper::DoException("未找到名为:{} 的实现IGameSceneBase的类", fullName);
  LoadScene2(scene, animType, std::move(animParam), std::move(sceneParam));
}

void GameSceneManager::beginNext() {
  status_ = LoadGameSceneStatus::Loading;
  running_ = std::move(waiting_.front());
  waiting_.pop_front();
  phase_ = Phase::Covering;
  isAnimationOver_ = false;
  triedFirstScene_ = false;
  screens().StartSwitchSceneAnim({
      .AnimType = running_.animType,
      .Param = running_.animParam,
      .OnStart = {this, &GameSceneManager::handleCovered},
      .OnEnd = {this, &GameSceneManager::handleAnimationEnded},
  });
}

// Exceptions of a scene are logged and don't stop the switch. Otherwise the screen would stay covered.
void GameSceneManager::handleCovered() {
  phase_ = Phase::Loading;
  EventHelper::Do([&] { playMusic(running_.scene->MusicName()); });
  exitCurrentScene();
  EventHelper::Do([&] { screens().CloseAllOtherUI(screensToKeep()); });
  EventHelper::Do([&] { HotScriptManager::Instance().FreeUnused(); });

  curScene_ = running_.scene;
  EventHelper::Do([&] { curScene_->Init(running_.sceneParam); });
  std::shared_ptr<SceneLoaderBase> loader;
  try {
    loader = curScene_->SceneLoader();
  } catch (const std::exception& error) {
    EventHelper::DoException("Can't create the loader of a scene: {}", error.what());
    return handleLoadFailed();
  }
  if (loader) return load(loader);
  EventHelper::Do([&] { curScene_->LoadScene(); });
  handleLoaded();
}

void GameSceneManager::exitCurrentScene() {
  if (!curScene_) return;
  previousSceneType_ = curScene_->SceneType();
  EventHelper::Do([&] { curScene_->Exit(); });
  curScene_ = nullptr;
}

void GameSceneManager::load(const std::shared_ptr<SceneLoaderBase>& loader) {
  screens().SetProgressItem(loader);
  loader->OnLoadOstraSceneFinished += [this, scene = std::weak_ptr(curScene_)] {
    // Ignores the event if another scene has replaced this one.
    if (const auto loaded = scene.lock(); loaded && loaded == curScene_) loaded->LoadScene();
  };
  loader->OnStatusChange += [this](IProgressItemBase& item) {
    if (item.Status() == Progress::ProgressItemStatus::Finished) handleLoaded();
    if (item.Status() == Progress::ProgressItemStatus::Stop) handleLoadFailed();
  };
  loader->Start(true);
}

// If a scene can't be loaded, loads the previous scene again, or the first scene if there is no previous one. The
// animation of the failed switch continues.
void GameSceneManager::handleLoadFailed() {
  hasFailed_ = true;
  if (!lastSwitch_.scene && !std::exchange(triedFirstScene_, true)) lastSwitch_.scene = sceneHooks().firstScene();
  if (!lastSwitch_.scene) return handleLoaded();
  running_ = std::exchange(lastSwitch_, {});
  handleCovered();
}

void GameSceneManager::handleLoaded() {
  phase_ = Phase::Loaded;
  EventHelper::Do([&] { sceneHooks().placeCamera(hasOpeningShot()); });
  if (isAnimationOver_)
    playOpeningShot();
  else
    screens().EndSwitchSceneAnim();
}

// Called when the animation between two scenes has ended. If another animation has interrupted this animation, the
// scene change continues without an animation.
void GameSceneManager::handleAnimationEnded() {
  isAnimationOver_ = true;
  if (phase_ == Phase::Covering) return handleCovered();
  if (phase_ == Phase::Loaded) playOpeningShot();
}

bool GameSceneManager::hasOpeningShot() const {
  return running_.scene->CameraAnimType() != GameSceneAfterAnimEndCameraAnimType::None;
}

void GameSceneManager::playOpeningShot() {
  const Callback<> onFinished(this, &GameSceneManager::finish);
  if (!hasOpeningShot() || !sceneHooks().openingShot(onFinished)) finish();
}

void GameSceneManager::finish() {
  screens().SetSwitchMaskHide();
  if (curScene_) EventHelper::Do([&] { curScene_->Load(); });
  lastSwitch_ = std::exchange(running_, {});
  status_ = LoadGameSceneStatus::LoadFinished;
  if (std::exchange(hasFailed_, false)) screens().DriftAlertName("UI_Scene_NotLoaded");
  EventHelper::Do(OnLoadFinished, CurSceneType());
  if (status_ != LoadGameSceneStatus::Loading && !waiting_.empty()) beginNext();
}

void GameSceneManager::DestoryScene() {
  exitCurrentScene();
  lastSwitch_ = {};
}

}  // namespace Ostra::KvLib

namespace Ostra {

const EnumTable<KvLib::LoadGameSceneStatus> kLoadGameSceneStatus = Members<KvLib::LoadGameSceneStatus::None,
    KvLib::LoadGameSceneStatus::Loading, KvLib::LoadGameSceneStatus::LoadFinished>{};

// Scripts load scenes with the functions of native.GameScenes. This empty struct stands for them.
struct GameScenes {};

static KvLib::GameSceneManager& scenes() { return KvLib::GameSceneManager::Instance(); }
static Event<KvLib::GameSceneType>& onLoadFinished() { return scenes().OnLoadFinished; }

// For scripts: native.GameScenes.LoadHotScene("HotScript.GameScene.Clan.ClanScene", nil). The last argument is passed
// to the scene's function `Init`. The SceneLoader of a script's scene determines what it loads. The longer forms also
// take the animation that covers the change of scenes, and its parameter.
const MemberTable<GameScenes> kGameScenes = {
    {"Load", +[](KvLib::GameSceneType type) { scenes().LoadScene2(type, scenes().kClouds); }},
    {"Load", +[](KvLib::GameSceneType type, KvLib::GameSceneManager::AnimType animation, Value animParam,
                  Value param) { scenes().LoadScene2(type, animation, animParam, param); }},
    {"LoadHotScene", +[](std::string fullName, Value param) { scenes().LoadHotScene(fullName, param); }},
    {"LoadHotScene", +[](std::string fullName, KvLib::GameSceneManager::AnimType animation, Value animParam,
                          Value param) { scenes().LoadHotScene(fullName, animation, animParam, param); }},
    {"Loader",
        +[](std::string engineScene) -> std::shared_ptr<KvLib::SceneLoaderBase> {
          return std::make_shared<KvLib::NormalSceneLoader>(engineScene);
        }},
    {"CurSceneType", +[] { return scenes().CurSceneType(); }},
    {"PreviousSceneType", +[] { return scenes().PreviousSceneType(); }},
    {"Status", +[] { return scenes().Status(); }},
    {"OnLoadFinished", &onLoadFinished},
};

}  // namespace Ostra
