#pragma once

#include <chrono>
#include <cstdint>
#include <string>

#include "world/Event.h"
#include "world/FrameClock.h"

namespace Ostra {

// The current login, with the user, the server and the server's clock. Other data about the player is in the player
// library.
class Session {
public:
  int64_t userId() const { return userId_; }
  int level() const { return level_; }
  bool isLogin() const { return isLogin_; }
  int serverId() const { return serverId_; }
  const std::string& channelId() const { return channelId_; }
  // The user's id on the game server, which depends on the chosen server.
  int64_t userLongId() const { return userId_ * kServerIds + serverId_; }

  void setUserId(int64_t id) { userId_ = id; }
  void setLevel(int level) { level_ = level; }
  void setLogin(bool isLogin);
  void chooseServer(int serverId) { serverId_ = serverId; }
  void setChannelId(std::string id) { channelId_ = std::move(id); }

  // True if the loaded city data belongs to the player. False during a visit to another player's city.
  bool isMyCity = false;
  // True if the last city scene showed the player's own city. Other scenes, such as battles, don't change it. While a
  // visit begins or ends, it may still describe the previous city.
  bool isMyCityShown = true;

  // The server's time. It is the device's clock plus an offset, which the login sets and heartbeats correct.
  WallTime serverNow() const;
  int64_t serverNowMilliseconds() const;  // the server's time in milliseconds since 1970 in UTC
  void setServerNow(int64_t milliseconds);

  Event<bool> onLoginChanged;

private:
  static constexpr int64_t kServerIds = 10'000'000;

  int64_t userId_ = 0;
  int level_ = 0;
  bool isLogin_ = false;
  int serverId_ = 0;
  std::string channelId_;
  std::chrono::microseconds offset_{0};
};

Session& session();

}  // namespace Ostra
