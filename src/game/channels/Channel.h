#pragma once

#include <string>

#include "objects/Component.h"
#include "values/Value.h"

namespace Ostra {

class Panel_LoginWindowScript;

// The edition of this client: who identifies the player, and who hears what he does. Each publisher has one.
class Channel : public Bindable {
public:
  static Channel* Instance();  // none, and reported, when the build names no edition

  virtual ~Channel() = default;
  void Init();  // once, with the persistent root: from then on it hears of the player

  virtual std::string GetChannelID() const = 0;  // 18 characters, known to the servers
  virtual std::string GetChannelType() const = 0;

  virtual void InitLoginBackage(Panel_LoginWindowScript& window) = 0;  // its picture behind the login
  virtual void Login(Panel_LoginWindowScript& window) = 0;
  virtual void ChangeAccount(Panel_LoginWindowScript& window) = 0;
  virtual void Logout(bool isReturnGameStartScenen) = 0;
  virtual void GameCoerceUpdate(const std::string& url) = 0;  // the installed client is too old
  virtual void InitSetNameBackage() = 0;                      // whether the naming screen has a way back
  virtual void Personal() {}                                  // the publisher's pages about the player
  virtual void CDKeyRecord(const std::string&) {}
  virtual void Quit();  // the back key: asks, then ends the client

protected:
  virtual void NewGameObject_DonotDestroyOnLoadScript() = 0;  // the bridge to the publisher's SDK

  virtual void handleOnLogin() {}
  virtual void handleOnCreatePlayer() {}
  virtual void handleEnterGame() {}
  virtual void handleOnLevelup() {}
  virtual void handleOnExit() {}
  virtual void handleOnChangeUserID(int64_t) {}
  virtual void handleOnChangeOnChangeServer(std::string) {}
  virtual void hanleOnGemReceived(std::string, double) {}
  virtual void hanleOnGemConsume(std::string, int32_t, double) {}
  virtual void handleOnCustomizeEvent(std::string, ValueMap) {}
};

}  // namespace Ostra
