#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "values/Callback.h"

namespace Ostra {

// A countdown. The caller fills in the first fields and passes it to the CoolTimeManager. After its end it can be
// started again.
struct CoolTimeInfo {
  int32_t ID = 0;          // the caller may use it; the CoolTimeManager doesn't
  Callback<float> OnTime;  // called each fixed step with the seconds left in this cycle; never below 0
  Callback<> OnComplete;
  float CoolTime = 0;  // seconds until OnComplete is called; if IsLoop is true, also between two calls
  bool IgnoreTimeScale = false;
  bool IsLoop = false;

  // Set by the CoolTimeManager.
  int32_t LoopTimes = 0;  // number of the current cycle, from 1
  // Start of the first cycle. All cycles are computed from it, so that they don't drift.
  float StartTimeMark = 0;

private:
  friend class CoolTimeManager;
  bool active_ = false;
};

// Runs all countdowns and repeating timers in RunTimer's fixed step. No timer runs while the time scale is 0.
class CoolTimeManager : public Bindable {
public:
  static CoolTimeManager& Instance();
  CoolTimeManager();

  // Can be called from any thread. Requests of other threads take effect with the next step. Adding an active timer has
  // no effect.
  void AddCoolTimeEvent(const std::shared_ptr<CoolTimeInfo>& info);
  std::shared_ptr<CoolTimeInfo> AddCoolTimeEvent(float coolTime, Callback<> onComplete);
  void RemoveCoolTimeEvent(const std::shared_ptr<CoolTimeInfo>& info);

  std::string Log() const;  // the number of timers of each class that receives the callbacks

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
