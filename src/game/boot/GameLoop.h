#pragma once

#include <exception>

#include "assets/AssetType.h"
#include "core/Singletons.h"
#include "values/Event.h"

namespace Ostra {

// Starts the services of the client, and answers what may go wrong at any time of the run.
class GameLoop : public Singleton<GameLoop>, public Bindable {
public:
  void Init();  // once a run; see the table in the .cpp
  bool IsInit() const { return isInit_; }

  // Settles whether assets come from the package alone, or from what was updated since too.
  void InitLoadAssetMode(Callback<> onLoadAssetModeFinished);
  // What all other assets refer to, and the texts of the first screens.
  void LoadInitAsset(Callback<> onFinished);

  Event<bool> OnFocus;
  Event<> OnExit;

private:
  struct Service;
  static const Service kServices[];

  void handleOnFocus(bool focused);
  void handleOnGameExit();
  void handleOnEventException(const std::exception& exception);
  void handleOnStartConnect() { connection_ = Connection::Heeded; }
  void handleOnLogout() { connection_ = Connection::Left; }
  void handleOnResponseError(int32_t errorNo);
  void onHandlerPackageError(int32_t socketError);
  void tellOfLostConnection();
  void handleOnLoadAssetItemError(AssetType kind, const std::string& fileName);

  bool isInit_ = false;
  // Its end is told once, and not to a player who has left it himself.
  enum class Connection { Heeded, Lost, Left } connection_ = Connection::Heeded;
  bool isNewlyLost();
  static bool isAsked();  // something, or will be when the scene is there
};

}  // namespace Ostra
