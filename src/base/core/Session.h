#pragma once

#include <chrono>
#include <cstdint>
#include <string>

#include "values/Event.h"
#include "world/Clock.h"

namespace Ostra {

// Who is logged in, and where: what the whole client asks of a login, below the player's own model.
class Session {
public:
  int64_t userId() const { return userId_; }
  int level() const { return level_; }
  bool isLogin() const { return isLogin_; }
  int serverId() const { return serverId_; }
  const std::string& channelId() const { return channelId_; }
  // The id under which the game server knows the player on the chosen server.
  int64_t userLongId() const { return userId_ * kServerIds + serverId_; }

  void setUserId(int64_t id) { userId_ = id; }
  void setLevel(int level) { level_ = level; }
  void setLogin(bool isLogin);
  void chooseServer(int serverId) { serverId_ = serverId; }
  void setChannelId(std::string id) { channelId_ = std::move(id); }

  // Whether the held city is the player's own, and not one that he visits. The city's scene shows the held one, or
  // still the one before.
  bool isMyCity = false;
  bool isMyCityShown = true;

  // The server's clock: the device's plus an offset that each heartbeat corrects.
  WallTime serverNow() const;
  int64_t serverNowMilliseconds() const;  // since 1970 in UTC, as it travels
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
