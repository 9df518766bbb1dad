#pragma once

#include <cstdint>
#include <deque>
#include <memory>

#include "net/ServerJsonPackage.h"
#include "world/Event.h"
#include "world/FrameClock.h"

namespace Ostra {

struct CoolTimeInfo;

// While the player is logged in, sends a heartbeat to the server every five minutes. The reply contains the server's
// time.
class SendHeartMessageManager : public CallbackReceiver {
public:
  static SendHeartMessageManager& Instance();

  void Init();

  Event<int64_t> OnC2S_PINGResponse;  // the server's time in milliseconds since 1970 in UTC
  // The next two functions are for listeners of OnC2S_PINGResponse. Returns the time since the heartbeat was sent; its
  // reply has travelled for at most this time.
  std::chrono::milliseconds sinceSent() const;
  // True if the device's clock has jumped since the heartbeat was sent, because the device slept or because the player
  // set the clock. The reply is useless then.
  bool hasClockJumped() const;
  void sendHeart();

private:
  void handleOnLoginChanged(bool isLogin);
  void handleOnFocus(bool focused);
  void handleC2S_PING(const ServerJsonPackage& package);

  WallTime lastSendTime_ = WallTime::min();
  struct Heartbeat {
    double sentAt = 0;  // on the engine's clock; unlike the device's clock, the player can't change it
    WallTime sentAtByDevice;
  };
  std::deque<Heartbeat> unanswered_;            // the oldest first
  Heartbeat answered_;                          // the heartbeat of the last reply
  std::shared_ptr<CoolTimeInfo> coolTimeInfo_;  // timer of the heartbeats; null while logged out
};

}  // namespace Ostra
