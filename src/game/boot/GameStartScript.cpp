#include "boot/GameStartScript.h"

#include "assets/AssetManager.h"
#include "boot/GameLoop.h"
#include "boot/GameStartLogoScript.h"
#include "channels/TrackSendHelper.h"
#include "core/GameConfigManager.h"
#include "core/GameQualitySetting.h"
#include "core/LogConsole.h"
#include "core/RunPlatformHelper.h"
#include "drawing/Drawing.h"
#include "hotscript/HotScriptManager.h"
#include "login/LoginScene.h"
#include "scenes/BeforInGameLoadManager.h"
#include "scenes/GameSceneManager.h"
#include "scenes/SceneHooks.h"

namespace Ostra {

namespace {

void unloadLastGame(const Callback<>& then) {
  BeforInGameLoadManager::Instance().Unload();
  AssetManager::Instance().FixedRelease();
  then();
}

template <const char* const* step>
void track(const Callback<>& then) {
  TrackSendHelper::SendTrack(*step);
  then();
}

// If the script module can't be loaded, the game still starts. The log has the reason.
void startModule(const Callback<>& then) {
  HotScriptManager::Instance().Init(then, [then](const std::string&) { then(); });
}

void enterFirstScene(const Callback<>&) {
  auto& scenes = KvLib::GameSceneManager::Instance();
  if (const auto first = sceneHooks().firstScene()) scenes.LoadScene2(first, scenes.kClouds);
}

}  // namespace

// A step before the first scene. `run` calls `then` when the next step may start.
struct GameStartScript::Step {
  void (*run)(const Callback<>& then);
};

const GameStartScript::Step GameStartScript::kSteps[] = {
    {unloadLastGame},
    {[](const Callback<>& then) { GameLoop::Instance().InitLoadAssetMode(then); }},
    {track<&TrackType::LoadFirstAssetInit>},
    {startModule},
    {[](const Callback<>& then) { GameLoop::Instance().LoadInitAsset(then); }},
    {[](const Callback<>& then) { LoginScene::LoadLoginAsset(then); }},
    {track<&TrackType::LoadFirstAssetInit_OK>},
    {enterFirstScene},
};

void GameStartScript::runFrom(size_t step) {
  kSteps[step].run([self = Ref(this), step] {
    if (self) self->runFrom(step + 1);
  });
}

void GameStartScript::onCreated() {
  if (GameConfigManager::Instance().IsOpenLog) LogConsole::Instance().Init();
  GameQualitySetting::Instance();  // sets the drawing quality that the player has chosen, or the device's default
  if (RunPlatformHelper::DeviceInfo().hasLittleMemory())
    service<DrawingQuality>() = {.samples = 0, .shadows = false};
}

void GameStartScript::onStart() {
  if (GameConfigManager::IsGameEditor())
    Log::error("提醒:当前是PVE地图编辑模式!!!点击游戏配置,去掉游戏内容编辑器的对勾可进入正常模式");
  GameLoop::Instance().Init();
  if (const Ref<GameStartLogoScript> logos = component<GameStartLogoScript>()) logos->Show({});

  auto& scenes = KvLib::GameSceneManager::Instance();
  if (scenes.Status() != KvLib::LoadGameSceneStatus::Loading) return runFrom(0);
  // A scene change is still running. The assets that it uses can only be released after its end.
  const auto token = std::make_shared<Subscription>();
  *token = scenes.OnLoadFinished.add([self = Ref(this), token](KvLib::GameSceneType) {
    const auto listening = token;
    listening->drop();
    if (self) self->runFrom(0);
  });
}

const MemberTable<GameStartScript> kGameStartScript = {};

}  // namespace Ostra
