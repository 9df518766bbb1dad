#include "core/CoolTimeManager.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "core/RunTimer.h"
#include "world/Log.h"
#include "world/MainThread.h"

namespace Ostra {

CoolTimeManager& CoolTimeManager::Instance() { return service<CoolTimeManager>(); }

CoolTimeManager::CoolTimeManager() {
  coolTimeInfoList_.reserve(1000);
  RunTimer::Instance().OnFixedUpdate += Callback<>(this, &CoolTimeManager::handleOnUpdate);
}

void CoolTimeManager::AddCoolTimeEvent(const std::shared_ptr<CoolTimeInfo>& info) {
  if (!info) return Ostra::Log::error("CoolTimeInfo == null");
  request({info, true});
}

std::shared_ptr<CoolTimeInfo> CoolTimeManager::AddCoolTimeEvent(float coolTime, Callback<> onComplete) {
  auto info = std::make_shared<CoolTimeInfo>();
  info->CoolTime = coolTime;
  info->OnComplete = std::move(onComplete);
  AddCoolTimeEvent(info);
  return info;
}

void CoolTimeManager::RemoveCoolTimeEvent(const std::shared_ptr<CoolTimeInfo>& info) {
  if (info) request({info, false});
}

void CoolTimeManager::request(Request request) {
  if (onMainThread()) {
    applyQueuedRequests();
    applyRequest(request);
  } else {
    const std::scoped_lock lock(mutex_);
    queuedRequests_.push_back(std::move(request));
  }
}

void CoolTimeManager::applyQueuedRequests() {
  std::vector<Request> waiting;
  {
    const std::scoped_lock lock(mutex_);
    waiting.swap(queuedRequests_);
  }
  for (const Request& each : waiting) applyRequest(each);
}

void CoolTimeManager::applyRequest(const Request& request) {
  CoolTimeInfo& info = *request.info;
  if (info.active_ == request.add) return;
  info.active_ = request.add;
  if (request.add) {
    const RunTimer& timer = RunTimer::Instance();
    info.StartTimeMark = info.IgnoreTimeScale ? timer.UnscaledTime() : timer.NowTime();
    info.LoopTimes = 1;
    coolTimeInfoList_.push_back(request.info);
  } else {
    coolTimeInfoList_.erase(std::ranges::find(coolTimeInfoList_, request.info));
  }
}

void CoolTimeManager::handleOnUpdate() {
  applyQueuedRequests();
  const float gameClock = RunTimer::Instance().NowTime(), unscaledClock = RunTimer::Instance().UnscaledTime();

  // Iterates by index, because callbacks may add and remove timers.
  std::vector<std::shared_ptr<CoolTimeInfo>> expired;
  for (size_t i = 0; i < coolTimeInfoList_.size(); ++i) {
    const CoolTimeInfo& info = *coolTimeInfoList_[i];
    const float now = info.IgnoreTimeScale ? unscaledClock : gameClock;
    const float remaining = info.CoolTime * static_cast<float>(info.LoopTimes) - (now - info.StartTimeMark);
    if (remaining < 0) expired.push_back(coolTimeInfoList_[i]);
    EventHelper::Do(info.OnTime, std::max(remaining, 0.0f));
  }

  for (const auto& info : expired) {
    if (info->IsLoop)
      ++info->LoopTimes;
    else
      RemoveCoolTimeEvent(info);
    EventHelper::Do(info->OnComplete);
  }
}

std::string CoolTimeManager::Log() const {
  OrderedMap<std::string, int> counts;
  for (const auto& info : coolTimeInfoList_)
    ++counts[readableTypeName(info->OnTime ? info->OnTime.owner() : info->OnComplete.owner())];
  std::string text;
  for (const auto& [owner, count] : counts) text += fmt::format("重复次数:{}|{}\n", count, owner);
  return text;
}

const MemberTable<CoolTimeInfo> kCoolTimeInfo = Members<&CoolTimeInfo::ID, &CoolTimeInfo::OnTime,
    &CoolTimeInfo::OnComplete, &CoolTimeInfo::CoolTime, &CoolTimeInfo::IgnoreTimeScale, &CoolTimeInfo::IsLoop,
    &CoolTimeInfo::LoopTimes, &CoolTimeInfo::StartTimeMark>{};

}  // namespace Ostra
