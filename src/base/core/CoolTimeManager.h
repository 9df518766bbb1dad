#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "values/Callback.h"

namespace Ostra {

// A countdown. The caller sets the fields from `ID` to `IsLoop` and passes the countdown to the CoolTimeManager. A
// countdown that has ended can be started again.
struct CoolTimeInfo {
  int32_t ID = 0;          // the caller may use it; the CoolTimeManager doesn't
  Callback<float> OnTime;  // called in each fixed step with the seconds that are left until OnComplete; never below 0
  Callback<> OnComplete;
  // Seconds until OnComplete is called. If IsLoop is true, OnComplete is called again each time after this number of
  // seconds.
  float CoolTime = 0;
  bool IgnoreTimeScale = false;
  bool IsLoop = false;

  // Set by the CoolTimeManager.
  int32_t LoopTimes = 0;  // number of the current cycle, from 1
  // Time at which the countdown was started, in seconds. It doesn't change when a repeating countdown starts again.
  float StartTimeMark = 0;

private:
  friend class CoolTimeManager;
  bool active_ = false;
};

// Runs all countdowns and repeating timers in RunTimer's fixed step. No timer runs while the time scale is 0, not even
// one with IgnoreTimeScale.
class CoolTimeManager : public CallbackReceiver {
public:
  static CoolTimeManager& Instance();
  CoolTimeManager();

  // Can be called from any thread. A request of another thread takes effect with the next fixed step at the latest.
  // Adding an active timer has no effect.
  void AddCoolTimeEvent(const std::shared_ptr<CoolTimeInfo>& info);
  std::shared_ptr<CoolTimeInfo> AddCoolTimeEvent(float coolTime, Callback<> onComplete);
  // If the time of the timer is over in the current step, its OnComplete is still called. So a callback must not use
  // objects that may be gone by then.
  void RemoveCoolTimeEvent(const std::shared_ptr<CoolTimeInfo>& info);

  // For debugging: the number of active timers for each class that receives their callbacks.
  std::string Log() const;

private:
  struct Request {
    std::shared_ptr<CoolTimeInfo> info;
    bool add;
  };

  void handleOnUpdate();
  void request(Request request);
  void applyRequest(const Request& request);
  void applyQueuedRequests();

  std::vector<std::shared_ptr<CoolTimeInfo>> coolTimeInfoList_;

  std::mutex mutex_;
  std::vector<Request> queuedRequests_;  // requests of other threads
};

}  // namespace Ostra
