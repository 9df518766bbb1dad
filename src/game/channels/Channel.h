#pragma once

#include <string>

#include "objects/Object.h"
#include "values/Callback.h"
#include "values/Value.h"

namespace Ostra {

struct Edition;

// The pictures behind the login window, of which the edition shows one.
struct LoginBackgrounds {
  Ref<Object> denglu, denglu1;  // the game's own, the publisher's
};

// The edition of this client: who identifies the player, and who hears what he does. This one has no publisher behind
// it; each that has one derives from it, and a row in the .cpp names its values.
class Channel : public Bindable {
public:
  static Channel* Instance();  // none, and reported, when the resource "SDKConfig" names no edition

  explicit Channel(const Edition& edition) : edition_(edition) {}
  virtual ~Channel() = default;
  Channel(const Channel&) = delete;
  void Init();  // once, with the client: from then on it hears of the player

  std::string GetChannelID() const;    // 18 characters, known to the servers
  std::string GetChannelType() const;  // "none_android"

  virtual void InitLoginBackage(const LoginBackgrounds& backgrounds);
  virtual void Login();
  virtual void ChangeAccount();
  virtual void Logout(bool isReturnGameStartScenen);
  void GameCoerceUpdate(const std::string& url);  // the installed client is too old
  void InitSetNameBackage();                      // whether the naming screen has a way back
  virtual void Personal() {}                      // the publisher's pages about the player
  virtual void CDKeyRecord(const std::string&) {}
  virtual void Quit();  // the back key: asks, then ends the client

protected:
  virtual void NewGameObject_DonotDestroyOnLoadScript() {}  // makes what stands between it and the device's SDKs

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

private:
  const Edition& edition_;
};

}  // namespace Ostra
