/*
 * Sends a heartbeat at login, then at a fixed interval, and again on regaining focus if the last
 * one is too old. sendHeart queues the send time by two clocks, and each reply takes the oldest
 * entry from the queue. Listeners of the reply use that entry through sinceSent and
 * hasClockJumped.
 */
#include "net/SendHeartMessageManager.h"

#include <chrono>
#include <utility>

#include "app/OperatingSystem.h"
#include "core/CoolTimeManager.h"
#include "core/EventHelper.h"
#include "core/Session.h"
#include "net/SendJsonDataToServerHelper.h"
#include "world/Global.h"

namespace Ostra {

namespace {

constexpr std::chrono::seconds kIntervalTime{300};

}  // namespace

SendHeartMessageManager& SendHeartMessageManager::Instance() { return service<SendHeartMessageManager>(); }

void SendHeartMessageManager::Init() {
  session().onLoginChanged += {this, &SendHeartMessageManager::handleOnLoginChanged};
  service<OperatingSystem>().focusChanged += {this, &SendHeartMessageManager::handleOnFocus};
  SendJsonDataToServerHelper::Instance().AddCommandID2Event(
      "C2S_PING", {this, &SendHeartMessageManager::handleC2S_PING});
}

void SendHeartMessageManager::handleOnLoginChanged(bool isLogin) {
  if (!isLogin) return CoolTimeManager::Instance().RemoveCoolTimeEvent(std::exchange(coolTimeInfo_, nullptr));
  if (coolTimeInfo_) return;
  // Heartbeats left over from an earlier login would otherwise be matched with the replies of this
  // one.
  unanswered_.clear();
  sendHeart();
  coolTimeInfo_ = std::make_shared<CoolTimeInfo>();
  coolTimeInfo_->CoolTime = kIntervalTime.count();
  coolTimeInfo_->IsLoop = true;
  coolTimeInfo_->IgnoreTimeScale = true;
  coolTimeInfo_->OnComplete = {this, &SendHeartMessageManager::sendHeart};
  CoolTimeManager::Instance().AddCoolTimeEvent(coolTimeInfo_);
}

void SendHeartMessageManager::handleOnFocus(bool focused) {
  // After a heartbeat at 12:00:00, focus at 12:04:59 sends nothing, but at 12:05:00 it does.
  if (focused && lastSendTime_ + kIntervalTime <= session().serverNow()) sendHeart();
}

void SendHeartMessageManager::sendHeart() {
  if (!session().isLogin()) return;
  lastSendTime_ = session().serverNow();
  unanswered_.push_back({World::current().clock.exactUnscaledTime(), World::current().clock.now()});
  SendJsonDataToServerHelper::Instance().SendParam(lastSendTime_, "C2S_PING", "", 0);
}

std::chrono::milliseconds SendHeartMessageManager::sinceSent() const {
  const std::chrono::duration<double> passed(World::current().clock.exactUnscaledTime() - answered_.sentAt);
  // Rounded up so that the time is never understated: 0.1234 s gives 124 ms.
  return std::chrono::ceil<std::chrono::milliseconds>(passed);
}

bool SendHeartMessageManager::hasClockJumped() const {
  constexpr auto kMost = std::chrono::seconds(2);
  const auto byDevice = World::current().clock.now() - answered_.sentAtByDevice;
  // If the device's clock advances 3600 s while the engine's advances 0.2 s, the difference of
  // 3599.8 s counts as a jump. abs also catches a clock that was set back.
  return std::chrono::abs(byDevice - std::chrono::duration_cast<WallTime::duration>(sinceSent())) > kMost;
}

void SendHeartMessageManager::handleC2S_PING(const ServerJsonPackage& package) {
  if (!unanswered_.empty()) {
    // This must precede the event, because its listeners read answered_.
    answered_ = unanswered_.front();
    unanswered_.pop_front();
  }
  EventHelper::Do(OnC2S_PINGResponse, package.Json().at("data").to_number<int64_t>());
}

}  // namespace Ostra
