#pragma once

#include <memory>
#include <string>

#include "channels/Editions.h"
#include "core/Hook.h"
#include "objects/Object.h"
#include "values/Callback.h"
#include "values/Value.h"

namespace Ostra {

class GameAnalytics;
struct PayParams;

// The two titles of the login window. The edition shows one of them.
struct LoginBackgrounds {
  Ref<Object> denglu, denglu1;  // title for editions without a publisher; title for editions with one
};

// Functions of the game's login that a publisher's login calls. The game's login assigns them at start-up.
struct LoginHooksForPublishers {
  Hook<void(const std::string& sign, const Callback<>& onFinished)> registerLogin{"logging in with a publisher"};
  Hook<bool()> isNewUser{"whether the account is new", false};
};
inline LoginHooksForPublishers& loginHooksForPublishers() { return service<LoginHooksForPublishers>(); }

// The edition of this client, which decides how the player logs in and pays. Editions.cpp lists the differences between
// editions. A publisher's SDK exists only on the edition's platform.
class Channel : public CallbackReceiver {
public:
  static Channel* Instance();  // Returns null and logs an error if the resource "SDKConfig" names no edition.

  explicit Channel(const Edition& edition) : edition_(edition) {}
  Channel(const Channel&) = delete;
  void Init();  // called once at start-up; listens to the events of the player and of the SDK

  std::string GetChannelID() const;    // 18 characters by which the servers recognise the edition
  std::string GetChannelType() const;  // name of the ChannelType, such as "none_android"

  void InitLoginBackage(const LoginBackgrounds& backgrounds) const;
  void Login();
  void ChangeAccount();
  // Logs the player out. `isReturnGameStartScenen` true: opens the start scene, which loads everything again; false:
  // opens the login scene. If the player is logged in with the SDK, always opens the login scene.
  void Logout(bool isReturnGameStartScenen);
  // Call it if the client is too old for the server. Logs out, and opens the download page on Android.
  void GameCoerceUpdate(const std::string& url);
  void InitSetNameBackage() const;  // tells the naming screen whether it has a back button
  void Personal();                  // opens the publisher's pages about the player
  bool HasPersonal() const;
  void CDKeyRecord(const std::string&) {}  // does nothing; scripts may call it
  // Called for the back key. Most editions ask whether to quit: see Edition::quit. The script module shows this
  // question only if stepBack finds nothing to close.
  void Quit();
  // Closes the front window, else deselects the building, else leaves the current view. Returns false if none of that
  // was possible.
  static bool stepBack();

  bool CanPay() const;  // true: the client runs on the platform of the publisher's SDK
  void Pay(const PayParams& order);
  void SubmitInfo(int32_t type);  // `type`: a value of SubmitInfoParams::Type

private:
  // Creates the object that receives the SDK's messages. Also prepares the analytics SDK, if the client uses it. On a
  // platform without the publisher's SDK, does nothing.
  void NewGameObject_DonotDestroyOnLoadScript();
  bool isOnItsPlatform() const;
  void callSDK(const char* method) const;
  template <class Method, class... A>
  void reportToAnalytics(Method method, const A&... what) const;
  void pay(const Edition::PaymentMethod& route, const PayParams& order, const std::string& reply);
  void reportDevice() const;

  void handleOnLoginSuccess(std::string sign);
  void handleOnLoginFail(std::string why);
  void handleOnRegistered();
  void handleOnLogoutSuccess(std::string);
  void handleOnPaySuccess(std::string text);
  void handleOnPayFail(std::string why);
  void handleOnUploadOnlineTime(std::string);

  void handleOnLogin();
  void handleOnCreatePlayer();
  void handleEnterGame();
  void handleOnLogout() { isPaying_ = false; }
  void handleOnLevelup();
  void handleOnExit();
  void handleOnChangeUserID(int64_t userId);
  void handleOnChangeOnChangeServer(std::string server);
  void hanleOnGemReceived(std::string origin, double num);
  void hanleOnGemConsume(std::string origin, int32_t group, double num);
  void handleOnCustomizeEvent(std::string label, ValueMap dic);

  const Edition& edition_;
  bool isLogin_ = false;  // the player is logged in with the SDK
  bool isPaying_ = false;
  std::shared_ptr<GameAnalytics> analytics_;  // null: this client sends no reports to the analytics SDK
};

}  // namespace Ostra
