#include "core/Session.h"

#include <algorithm>

#include "world/Global.h"

namespace Ostra {

namespace {

template <class T, class... A>
void change(T& held, T value, const Event<A...>& changed, const A&... told) {
  if (held == value) return;
  held = std::move(value);
  changed(told...);
}

}  // namespace

void Session::setUserId(int64_t id) { change(userId_, id, onUserChanged); }
void Session::setLevel(int level) { change(level_, level, onLevelChanged, level); }
void Session::setLogin(bool isLogin) { change(isLogin_, isLogin, onLoginChanged, isLogin); }

void Session::chooseServer(int serverId, std::string url) {
  serverUrl_ = std::move(url);
  serverId_ = serverId;
  onServerChanged();
}

WallTime Session::serverNow() const { return World::current().clock.now() + offset_; }

int64_t Session::serverNowMilliseconds() const {
  return std::chrono::floor<std::chrono::milliseconds>(serverNow().time_since_epoch()).count();
}

void Session::setServerNow(int64_t milliseconds) {
  constexpr int64_t kLatest = 253'402'300'799'999;  // the end of the year 9999
  const std::chrono::milliseconds now(std::clamp<int64_t>(milliseconds, 0, kLatest));
  offset_ = now - World::current().clock.now().time_since_epoch();
}

Session& session() { return service<Session>(); }

}  // namespace Ostra
