#include "boot/GameLoop.h"

#include <algorithm>

#include "account/GameHelper.h"
#include "account/PlayerInfo.h"
#include "account/PlayerServices.h"
#include "app/OperatingSystem.h"
#include "assets/AssetLoadTypeManager.h"
#include "assets/AssetManager.h"
#include "assets/AssetPathManager.h"
#include "assets/GameObjectPool.h"
#include "assets/GameVersionManager.h"
#include "assets/ProgressItem_LoadAssetsAsync.h"
#include "assets/SoundManager.h"
#include "channels/Channel.h"
#include "channels/PushManager.h"
#include "channels/SendLogToServer.h"
#include "core/EventHelper.h"
#include "core/Hooks.h"
#include "core/OstraUtil.h"
#include "core/PersistentRoot.h"
#include "core/Reflection.h"
#include "core/ThreadRun.h"
#include "field/FieldServices.h"
#include "fighters/FighterServices.h"
#include "guide/GuideServices.h"
#include "hud/HudServices.h"
#include "login/LoginHelper.h"
#include "login/LoginScene.h"
#include "modes/StageScene.h"
#include "net/HttpRequestManager.h"
#include "net/SendHeartMessageManager.h"
#include "net/SendJsonDataToServerHelper.h"
#include "panels/CityServices.h"
#include "raids/Raids.h"
#include "scenes/GameSceneManager.h"
#include "scenes/SceneHooks.h"
#include "scenes/TableFiles.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "ui/FrontWindow.h"
#include "ui/Screens.h"
#include "ui/UICtrl.h"
#include "ui/UIManager.h"

namespace Ostra {

namespace {

constexpr int kFramesPerSecond = 30;
constexpr float kFixedStep = 0.1f;

void alertAndLogout(Hooks::Alert alert) {
  // A battle may have set the time scale to 0, which also stops all timers.
  World::current().clock.setTimeScale(1);
  alert.onConfirm = [] { GameHelper::LogoutAndReloadLoginScene(); };
  hooks().alert(alert);
}

bool isSceneChanging() {
  const auto& scenes = KvLib::GameSceneManager::Instance();
  return scenes.CurScene() && scenes.Status() == KvLib::LoadGameSceneStatus::Loading;
}

}  // namespace

struct GameLoop::Service {
  const char* name;
  void (*start)(GameLoop& loop);
};

// The services start in this order.
const GameLoop::Service GameLoop::kServices[] = {
    {"the object that outlives scenes", [](GameLoop&) { OstraUtil::CreateObject("GameObject_DonotDestroyOnLoad"); }},
    {"the publisher's channel",
        [](GameLoop&) {
          Channel::Instance()->Init();
          hooks().quitChannel = [] {
            // A dialog that opens during a scene change could be closed by it, or stay open in the next scene.
            if (isSceneChanging()) return;
            // The question whether to quit would replace an open message, and the answer to that message would be lost.
            if (screens().IsShow("Dialog_MessageUI"))
              closeFrontWindow();
            else
              Channel::Instance()->Quit();
          };
          sceneHooks().channelLogout = [](bool toStart) { Channel::Instance()->Logout(toStart); };
        }},
    {"the configuration", [](GameLoop&) { GameConfigManager::Read(); }},
    {"the upload of the log", [](GameLoop&) { SendLogToServer::Instance().Init(); }},
    {"focus and exit",
        [](GameLoop& loop) {
          auto& root = GameObject_DonotDestroyOnLoadScript::Instance();
          root.OnFocus += {&loop, &GameLoop::handleOnFocus};
          root.OnExit += {&loop, &GameLoop::handleOnGameExit};
          // Called before the services are destroyed.
          service<OperatingSystem>().exiting += &PushManager::PushLocalNotifications;
        }},
    {"error reports", [](GameLoop& loop) { *EventHelper::OnException = {&loop, &GameLoop::handleOnEventException}; }},
    {"messages to the server",
        [](GameLoop& loop) {
          SendJsonDataToServerHelper::Instance().Init();
          SendJsonDataToServerHelper::Instance().OnResponseCommandID2Error += {&loop, &GameLoop::handleOnResponseError};
        }},
    {"the game connection",
        [](GameLoop& loop) {
          SocketManager& socket = SocketManager::Instance();
          socket.Init();
          socket.OnStartConnect += {&loop, &GameLoop::handleOnStartConnect};
          socket.OnError += {&loop, &GameLoop::onHandlerPackageError};
          PlayerInfo::Instance().OnLogout += {&loop, &GameLoop::handleOnLogout};
        }},
    {"web requests", [](GameLoop&) { OstraHttp::HttpRequestManager::Instance().Init(); }},
    {"assets",
        [](GameLoop& loop) {
          AssetManager::Instance().Init();
          LoadAssetManager::Instance().OnLoadAssetItemError += {&loop, &GameLoop::handleOnLoadAssetItemError};
        }},
    {"pools", [](GameLoop&) { GameObjectPoolManager::Instance().Init(); }},
    {"the interface", [](GameLoop&) { screens().Init(); }},
    {"controllers of screens", [](GameLoop&) { UICtrlManager::Instance().Init(); }},
    {"sounds",
        [](GameLoop&) {
          if (const Ref<Object> sounds = OstraUtil::CreateObject("SoundManager")) keepAcrossScenes(*sounds);
        }},
    {"texts", [](GameLoop&) { LanguageManager::Init(); }},
    {"the heartbeat", [](GameLoop&) { SendHeartMessageManager::Instance().Init(); }},
    {"data of the player",
        [](GameLoop&) {
          for (const StartupStep& service : playerServices()) service.start();
        }},
    {"the city", [](GameLoop&) { startCityServices(); }},
    {"the login", [](GameLoop&) { LoginHelper::Instance().Init(); }},
    {"fighters", [](GameLoop&) { startFighterServices(); }},
    {"battles", [](GameLoop&) { startFieldServices(); }},
    {"raids", [](GameLoop&) { Raids::start(); }},
    {"the modes", [](GameLoop&) { startModes(); }},
    {"the guide", [](GameLoop&) { startGuideServices(); }},
    {"screens of battles", [](GameLoop&) { startHudServices(); }},
    {"login scene and logout",
        [](GameLoop&) {
          auto& firstScene = sceneHooks().firstScene;
          // `firstScene` is already set if a developer views a single scene or screen.
          if (!firstScene) firstScene = [] { return std::make_shared<LoginScene>(); };
          hooks().logoutAndReloadLoginScene = [] { GameHelper::LogoutAndReloadLoginScene(); };
        }},
};

void GameLoop::Init() {
  if (isInit_) return;
  OperatingSystem& application = service<OperatingSystem>();
  application.targetFrameRate = kFramesPerSecond;
  application.keepsScreenOn = true;
  World::current().clock.setFixedDelta(kFixedStep);
  for (const Service& each : kServices) {
    try {
      each.start(*this);
    } catch (...) {
      Log::currentException(fmt::format("Starting {}", each.name));
    }
  }
  isInit_ = true;
}

void GameLoop::InitLoadAssetMode(Callback<> onLoadAssetModeFinished) {
  if (GameConfigManager::Instance().DefaultLoadMode != LoadAssetMode::LocalAssetBundle)
    return EventHelper::Do(onLoadAssetModeFinished);
  GameVersion::GameVersionManager::Instance().GetCurrentVersionState(
      Callback<GameVersion::CheckVersionState>([onLoadAssetModeFinished](GameVersion::CheckVersionState) {
        AssetLoadTypeManager::Instance().Init();
        LoadAssetManager::Instance().LoadMode(GameVersion::GameVersionManager::Instance().startMode());
        EventHelper::Do(onLoadAssetModeFinished);
      }));
}

void GameLoop::LoadInitAsset(Callback<> onFinished) {
  const auto loading = std::make_shared<ProgressItem_LoadAssetsAsync>(std::vector<NeedLoadAssetsItem>{
      {.AssetType = AssetType::FirstLoad, .FileNames = EnumHelper::GetNames<FirstLoadType>()}});
  loading->OnStatusChange += [onFinished](IProgressItemBase& item) {
    if (item.Status() != Progress::ProgressItemStatus::Finished) return;
    constexpr const char* kTexts = "LanguageFirst";
    EventHelper::Do([&] {
      if (const TableFile texts = tableFileOf(kTexts)) ExcelData::ReadLanguageFirstTableItem(texts);
    });
    AssetItemManager_ExcelDataBytesFile::Instance().RemoveAssetItem(kTexts);
    EventHelper::Do(onFinished);
  };
  loading->Start(true);
}

void GameLoop::handleOnFocus(bool focused) { EventHelper::Do(OnFocus, focused); }

void GameLoop::handleOnGameExit() {
  SocketManager::Instance().Close();
  EventHelper::Do(OnExit);
}

void GameLoop::handleOnEventException(const std::exception& exception) {
  Log::exception("EventHelper reported an error", exception);
}

void GameLoop::handleOnResponseError(int32_t errorNo) {
  struct ServerErrorDialog {
    int32_t errorNo;
    const char* text;
    bool closingConfirms = false, isBeAgainst = false;
  };
  static constexpr ServerErrorDialog kDialogs[] = {
      {.errorNo = ErrorNo::HANDLE_FLAG_LOGIN_EXCEPTION, .text = "user_beattacked_01", .isBeAgainst = true},
      {.errorNo = ErrorNo::IDLE_TIMEOUT, .text = "user_timeout_01", .closingConfirms = true},
      {.errorNo = ErrorNo::HANDLE_FLAG_LOGIN_REPEAT, .text = "user_login_error_01"},
      {.errorNo = ErrorNo::HANDLE_FLAG_ERROR, .text = "user_data_error_01"},
  };
  const std::string title = LanguageManager::GetLanguageText("UI_GrowActivity_00");
  if (errorNo == ErrorNo::HANDLE_FLAG_NO_CAN_REVENGE)  // this error doesn't end the connection
    return screens().Alert(title, LanguageManager::GetLanguageText("UI_Dialog_MessageUI_01"));

  if (!markAsLost()) return;
  const ServerErrorDialog* row = std::ranges::find(kDialogs, errorNo, &ServerErrorDialog::errorNo);
  if (row == std::end(kDialogs))
    return alertAndLogout(
        {.title = title, .content = LanguageManager::GetLanguageText("UI_ServerErrorMessgae_08", {errorNo})});
  alertAndLogout({.title = title,
      .content = LanguageManager::GetLanguageText(row->text),
      .closingConfirms = row->closingConfirms,
      .isBeAgainst = row->isBeAgainst});
}

void GameLoop::onHandlerPackageError(int32_t socketError) {
  Log::error("SocketError:{}", socketErrorName(socketError));
  // Another message may have replaced the one about the lost connection. When that message is closed, the next error
  // reports the lost connection again.
  if (markAsLost() || !isDialogOpenOrSceneLoading()) showLostConnection();
}

bool GameLoop::isDialogOpenOrSceneLoading() {
  return KvLib::GameSceneManager::Instance().Status() == KvLib::LoadGameSceneStatus::Loading ||
         screens().IsShow("Dialog_MessageUI");
}

bool GameLoop::markAsLost() {
  if (connection_ != Connection::Open) return false;
  connection_ = Connection::Lost;
  return true;
}

// Tells the player that the connection is lost. If a scene is loading, waits for its end first, because the scene
// change could close the dialog.
void GameLoop::showLostConnection() {
  if (connection_ != Connection::Lost) return;  // the client connects again, or the player has logged out
  if (KvLib::GameSceneManager::Instance().Status() == KvLib::LoadGameSceneStatus::Loading)
    return ThreadRun::QueueOnMainThread([this] { showLostConnection(); });
  alertAndLogout({.title = LanguageManager::GetLanguageText("NetworkError"),
      .content = LanguageManager::GetLanguageText("SocketError")});
}

void GameLoop::handleOnLoadAssetItemError(AssetType kind, const std::string& fileName) {
  if (LoadAssetManager::Instance().LoadMode() != LoadAssetMode::LocalAssetBundle) return;
  const AssetPathManager& paths = AssetPathManager::Instance();
  Log::error("加载资源失败:{}", paths.CombineFilePath(paths.GetAssetPath(kind), fileName));
}

}  // namespace Ostra
