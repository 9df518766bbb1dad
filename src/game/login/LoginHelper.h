#pragma once

#include <memory>

#include "core/Singletons.h"
#include "login/KeptAccount.h"
#include "login/RequestServerListData.h"
#include "town/PlayerScene.h"
#include "values/Event.h"

namespace Ostra {

class HttpMessage;
class ServerJsonPackage;

// Takes the player from a known account to the first scene: login at the account centre, the chosen server's address,
// the game connection, the role's name. Whatever fails on the way ends in a dialog that leads back.
class LoginHelper : public Singleton<LoginHelper>, public Bindable {
public:
  void Init();  // with the client: from then on it hears the game server's answers, whatever screen is open

  // With the sign of a publisher's SDK, or with one of our own: "name:password".
  void RegisterLogin(bool isSDKLogin, const std::string& sign, Callback<> loginFinish = {});
  void UserFastReg(Callback<> onRegFinished);  // a new account: the script module gets its name and password
  void BeginGame();                            // on ServerID
  void UpdateNickNameForSetNameIUICtrl(const std::string& nickName, const std::string& headStr);
  void NotNetworkRelogin();  // says that there is no network, and leads back
  void NoAnswerRelogin();    // the same for a server that can't be reached
  void getMaintainNotice();
  void CoolDown(int64_t milliseconds);  // until the server lets the player in again

  // Where all this leads. Tests stay here.
  std::function<void(const PlayerSceneParam&)> EnterCity = &PlayerScene::Enter;

  int32_t ServerID = 0;
  bool IsNewUser = false;
  bool IsCreateRoleFlag = false;                           // a role must still be made
  std::shared_ptr<RequestServerListData> rServerListData;  // the last answer; none until one came
  Event<RequestServerListData&> OnLoginServerInfo;         // an answer was accepted

  float BeAgainstCountDown = 0;                // seconds
  Event<std::string> OnBeAgainstCountDownStr;  // as the player reads it; empty at the end

private:
  void keepAccount(const std::string& sign) const;
  void handleAccount(const std::string& answer, const Callback<>& loginFinish);
  void playPrelude();
  void endFirstBattle();
  void nameRole();
  void handleNaming(const std::string& answer, const std::string& nickName);
  void RequestServerAddr(const std::string& checkId);
  void handleServerAddr(const std::string& answer);
  void connectSocket(const std::string& host, int32_t port);
  void handleOnConnect();
  void HandleOnLoginPacket(const ServerJsonPackage& reply);  // one that nobody waits for any more changes nothing
  void handleOnPlayerInfoLogin();
  void handleOnLogout();
  void handleCoolDown(float seconds);

  std::weak_ptr<HttpMessage> request_;  // the last one, which a logout ends
  KeptAccount assigned_;                // by the last quick registration
  std::string typedName_;               // of an account that wasn't let in yet: nobody types it twice
  bool isLoginSent_ = false;            // to the game server, which hasn't answered yet
};

}  // namespace Ostra
