#pragma once

#include <memory>

#include "core/Singletons.h"
#include "login/KeptAccount.h"
#include "login/RequestServerListData.h"
#include "town/PlayerScene.h"
#include "world/Event.h"

namespace Ostra {

class HttpMessage;
class ServerJsonPackage;

// Leads the player from the login to their city. The steps are the login at the account centre, the choice of a name if
// the account has no role on the server yet, and the connection to the game server. If a step fails, a dialog says so.
class LoginHelper : public Singleton<LoginHelper>, public CallbackReceiver {
public:
  // Called once at start-up. From then on, this object handles the game server's answer to a login, even if the login
  // window is closed.
  void Init();

  // Logs in at the account centre. `sign` comes from a publisher's SDK, or is "name:password" for an account of the
  // game. `loginFinish` is called only if the login succeeds.
  void RegisterLogin(bool isSDKLogin, const std::string& sign, Callback<> loginFinish = {});
  // Creates an account, saves it on the device, and gives its name and password to the script module.
  void UserFastReg(Callback<> onRegFinished);
  void BeginGame();  // starts the game on the server with the id ServerID
  void UpdateNickNameForSetNameIUICtrl(const std::string& nickName, const std::string& headStr);
  void NotNetworkRelogin();  // shows that there is no network; the dialog leads back to the login
  void NoAnswerRelogin();    // shows that the server doesn't answer; the dialog leads back to the login
  void getMaintainNotice();
  void CoolDown(int64_t milliseconds);  // starts the countdown until the server lets the player log in again

  // Opens the city after the login. Tests assign another function.
  std::function<void(const PlayerSceneParam&)> EnterCity = &PlayerScene::Enter;

  int32_t ServerID = 0;
  bool IsNewUser = false;
  // After the login: the account has no role yet. After BeginGame: it has no role on the chosen server yet.
  bool IsCreateRoleFlag = false;
  // The account centre's last answer to a login that wasn't an error; null: none yet.
  std::shared_ptr<RequestServerListData> rServerListData;
  Event<RequestServerListData&> OnLoginServerInfo;  // the account centre has accepted the login

  float BeAgainstCountDown = 0;  // seconds until the server lets the player log in again
  // The remaining waiting time as a text; empty: the player can log in again.
  Event<std::string> OnBeAgainstCountDownStr;

private:
  static void saveAccount(const std::string& sign);
  void handleAccount(const std::string& answer, const Callback<>& loginFinish);
  void playPrelude();
  void endFirstBattle();
  void chooseName();
  void handleNaming(const std::string& answer, const std::string& nickName);
  void RequestServerAddr(const std::string& checkId);
  void handleServerAddr(const std::string& answer);
  void connectSocket(const std::string& host, int32_t port);
  void handleOnConnect();
  void HandleOnLoginPacket(const ServerJsonPackage& reply);  // ignores a reply if no login is pending
  void handleOnPlayerInfoLogin();
  void handleOnLogout();
  void handleCoolDown(float seconds);

  std::weak_ptr<HttpMessage> request_;  // the last request; a logout cancels it
  // The name that the player typed for a login that hasn't succeeded yet, so that it needn't be typed again.
  std::string typedName_;
  bool isLoginSent_ = false;  // the login was sent to the game server, which hasn't answered yet
};

}  // namespace Ostra
