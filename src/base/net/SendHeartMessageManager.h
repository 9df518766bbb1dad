#pragma once

#include <cstdint>
#include <memory>

#include "net/ServerJsonPackage.h"
#include "values/Event.h"
#include "world/Clock.h"

namespace Ostra {

struct CoolTimeInfo;

// Tells the server every five minutes that the player is still there. Its answer is the server's clock.
class SendHeartMessageManager : public Bindable {
public:
  static SendHeartMessageManager& Instance();

  void Init();

  Event<int64_t> OnC2S_PINGResponse;  // the server's time in milliseconds since 1970 in UTC
  std::chrono::milliseconds sinceSent() const;  // as long as its answer can have been under way

private:
  void handleOnLoginChanged(bool isLogin);
  void handleOnFocus(bool focused);
  void handleC2S_PING(const ServerJsonPackage& package);
  void sendHeart();

  WallTime lastSendTime_ = WallTime::min();
  double sent_ = 0;  // by the game's own clock, which nobody sets
  std::shared_ptr<CoolTimeInfo> coolTimeInfo_;  // while logged in
};

}  // namespace Ostra
