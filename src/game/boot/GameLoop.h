#pragma once

#include <exception>

#include "assets/AssetType.h"
#include "core/Singletons.h"
#include "world/Event.h"

namespace Ostra {

// Starts the services of the client, and handles errors that can occur at any time, such as a lost connection.
class GameLoop : public Singleton<GameLoop>, public CallbackReceiver {
public:
  void Init();  // starts all services of the client, such as the network and the sounds; later calls do nothing
  bool IsInit() const { return isInit_; }

  // If the configuration allows downloaded updates, decides whether they are used in addition to the installed package.
  void InitLoadAssetMode(Callback<> onLoadAssetModeFinished);
  // Loads the assets that all others depend on, and the texts of the first screens.
  void LoadInitAsset(Callback<> onFinished);

  Event<bool> OnFocus;
  Event<> OnExit;

private:
  struct Service;
  static const Service kServices[];

  void handleOnFocus(bool focused);
  void handleOnGameExit();
  void handleOnEventException(const std::exception& exception);
  void handleOnStartConnect() { connection_ = Connection::Open; }
  void handleOnLogout() { connection_ = Connection::LoggedOut; }
  void handleOnResponseError(int32_t errorNo);
  void onHandlerPackageError(int32_t socketError);
  void showLostConnection();
  void handleOnLoadAssetItemError(AssetType kind, const std::string& fileName);

  bool isInit_ = false;
  // State of the connection to the game server. It prevents a second message about a lost connection while the first
  // one is open. After a logout, it prevents all messages about the connection.
  enum class Connection { Open, Lost, LoggedOut } connection_ = Connection::Open;
  bool markAsLost();
  static bool isDialogOpenOrSceneLoading();  // true: the message box (Dialog_MessageUI) is open, or a scene is loading
};

}  // namespace Ostra
