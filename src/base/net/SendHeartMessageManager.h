#pragma once

#include <cstdint>
#include <memory>

#include "net/ServerJsonPackage.h"
#include "world/Clock.h"
#include "world/Event.h"

namespace Ostra {

struct CoolTimeInfo;

// Sends a heartbeat to the server every five minutes. The reply contains the server's time.
class SendHeartMessageManager : public Bindable {
public:
  static SendHeartMessageManager& Instance();

  void Init();

  Event<int64_t> OnC2S_PINGResponse;  // the server's time in milliseconds since 1970 in UTC
  std::chrono::milliseconds sinceSent() const;  // upper limit of the reply's travel time

private:
  void handleOnLoginChanged(bool isLogin);
  void handleOnFocus(bool focused);
  void handleC2S_PING(const ServerJsonPackage& package);
  void sendHeart();

  WallTime lastSendTime_ = WallTime::min();
  double sent_ = 0;  // time of the last heartbeat by the game's clock, which the player can't change
  std::shared_ptr<CoolTimeInfo> coolTimeInfo_;  // set while logged in
};

}  // namespace Ostra
