#pragma once

#include <memory>

#include "core/Singletons.h"
#include "login/RequestServerListData.h"
#include "values/Event.h"

namespace Ostra {

class HttpMessage;
class ServerJsonPackage;

// Takes the player from a known account to the first scene: login at the account centre, the chosen server's address,
// the game connection, the role's name. Whatever fails on the way ends in a dialog that leads back.
class LoginHelper : public Singleton<LoginHelper>, public Bindable {
public:
  // With the sign of a publisher's SDK, or with one of our own: "name:password".
  void RegisterLogin(bool isSDKLogin, const std::string& sign, Callback<> loginFinish = {});
  void UserFastReg(Callback<> onRegFinished);  // a new account: the script module gets its name and password
  void BeginGame();                            // on ServerID
  void UpdateNickNameForSetNameIUICtrl(const std::string& nickName, const std::string& headStr);
  void NotNetworkRelogin();
  void getMaintainNotice();
  void CoolDown(int64_t milliseconds);  // until the server lets the player in again

  // Hears the game server's answer to the login. Who keeps it registered: the screens from which one logs in.
  void HandleOnLoginPacket(const ServerJsonPackage& reply);

  int32_t ServerID = 0;
  bool IsNewUser = false;
  bool IsCreateRoleFlag = false;                           // a role must still be made
  std::shared_ptr<RequestServerListData> rServerListData;  // the last answer; none until one came
  Event<RequestServerListData&> OnLoginServerInfo;         // an answer was accepted

  float BeAgainstCountDown = 0;                // seconds
  Event<std::string> OnBeAgainstCountDownStr;  // as the player reads it; empty at the end

private:
  void RequestServerAddr(const std::string& checkId);
  void connectSocket(const std::string& host, int32_t port);
  void handleOnPlayerInfoLogin();
};

}  // namespace Ostra
