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

// The pictures behind the login window, of which the edition shows one.
struct LoginBackgrounds {
  Ref<Object> denglu, denglu1;  // the game's own, the publisher's
};

// What a publisher's login asks of the game's, which puts its functions here at start-up.
struct PublisherLogin {
  Hook<void(const std::string& sign, const Callback<>& onFinished)> registerLogin{"logging in with a publisher"};
  Hook<bool()> isNewUser{"whether the account is new", false};
};
inline PublisherLogin& publisherLogin() { return service<PublisherLogin>(); }

// The edition of this client: who identifies the player, who takes his money, and who hears what he does. By what they
// differ stands in Editions.cpp. A publisher's SDK is only on the platform that it was made for.
class Channel : public Bindable {
public:
  static Channel* Instance();  // none, and reported, when the resource "SDKConfig" names no edition

  explicit Channel(const Edition& edition) : edition_(edition) {}
  Channel(const Channel&) = delete;
  void Init();  // once, with the client: from then on it hears of the player

  std::string GetChannelID() const;    // 18 characters, known to the servers
  std::string GetChannelType() const;  // "none_android"

  void InitLoginBackage(const LoginBackgrounds& backgrounds) const;
  void Login();
  void ChangeAccount();
  void Logout(bool isReturnGameStartScenen);
  void GameCoerceUpdate(const std::string& url);  // the installed client is too old
  void InitSetNameBackage() const;                // whether the naming screen has a way back
  void Personal();                                // the publisher's pages about the player
  bool HasPersonal() const;
  void CDKeyRecord(const std::string&) {}
  void Quit();  // the back key: asks, then ends the client

  bool CanPay() const;
  void Pay(const PayParams& order);
  void SubmitInfo(int32_t type);  // a SubmitInfoParams::Type

private:
  void NewGameObject_DonotDestroyOnLoadScript();  // makes who hears the SDK
  bool isOnItsPlatform() const;
  void tellSDK(const char* method) const;
  template <class Method, class... A>
  void tellAnalytics(Method method, const A&... what) const;
  void pay(const Edition::Route& route, const PayParams& order, const std::string& reply);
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
  bool isLogin_ = false;  // the SDK holds a login
  bool isPaying_ = false;
  std::shared_ptr<GameAnalytics> analytics_;  // none where nobody listens
};

}  // namespace Ostra
