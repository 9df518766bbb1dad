#pragma once

#include "login/LoginServerListInfoScript.h"
#include "login/Panel_LoginWindowScript.h"
#include "login/RequestServerListData.h"
#include "ui/UICtrl.h"

namespace Ostra {

// Controls the login window, with the publisher's login, the choice of a server and the notices.
class Panel_LoginWindowCtrl : public UICtrl<Panel_LoginWindowScript>,
                              public Singleton<Panel_LoginWindowCtrl>,
                              public CallbackReceiver {
public:
  std::string TargetUIID() const override { return UIID::Panel_LoginWindow; }

  // The account centre describes a server by a number. The tens digit is the server's label (1: recommended, 2: new).
  // If the last digit is 1, the server is full.
  static Hot_State getHotState(int32_t hot);
  static int32_t getFluencyState(int32_t hot) { return hot == 1 || hot == 11 || hot == 21; }
  static std::string getServerState(int32_t hot);

protected:
  void addEvents() override;
  void removeEvents() override;

private:
  void handleOnOpen();
  void handleOnStartGame();
  void handleOnLoginServerInfo(RequestServerListData& account);
  void handleOnBeginGame();
  void handleOnGetNotice(int32_t kind);
  void handleOnChangeAccount();

  void handleOnChangeServerID();
  void ClickToggleButton(size_t tab, bool selected);
  void SetServerList(const std::vector<ServerListItemInfo>& rows);
  void handleOnClickItemSelectServerID(int32_t serverId, bool isFirstChange);
  void handleOnServerChanged(const std::string& answer, int32_t serverId, bool isFirstChange);
  void showServer(const ServerInfo* server);  // null: the account centre hasn't confirmed the server yet

  RequestServerListData rslData_;  // the account centre's answer to the last login
};

}  // namespace Ostra
