#include "core/Session.h"

#include <algorithm>
#include <utility>

#include "world/Global.h"

namespace Ostra {

void Session::setLogin(bool isLogin) {
  if (std::exchange(isLogin_, isLogin) != isLogin) onLoginChanged(isLogin);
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
