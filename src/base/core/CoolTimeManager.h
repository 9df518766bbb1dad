#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "values/Callback.h"

namespace Ostra {

// A countdown. Its owner fills it and hands it to the CoolTimeManager; it may be started again after its end.
struct CoolTimeInfo {
  int32_t ID = 0;          // the owner's own
  Callback<float> OnTime;  // each fixed step: the seconds left in this cycle, never below 0
  Callback<> OnComplete;
  float CoolTime = 0;  // the length of a cycle in seconds
  bool IgnoreTimeScale = false;
  bool IsLoop = false;

  // Kept by the CoolTimeManager.
  int32_t LoopTimes = 0;    // the number of this cycle, from 1
  float StartTimeMark = 0;  // cycles are counted from here, so that they don't drift

private:
  friend class CoolTimeManager;
  bool active_ = false;
};

// Runs all countdowns and repeating timers, on the hub's fixed step: none runs while the time scale is 0.
class CoolTimeManager : public Bindable {
public:
  static CoolTimeManager& Instance();
  CoolTimeManager();

  // From any thread; what another thread asks for counts from the next step on. Adding an active one changes nothing.
  void AddCoolTimeEvent(const std::shared_ptr<CoolTimeInfo>& info);
  std::shared_ptr<CoolTimeInfo> AddCoolTimeEvent(float coolTime, Callback<> onComplete);
  void RemoveCoolTimeEvent(const std::shared_ptr<CoolTimeInfo>& info);

  std::string Log() const;  // how many timers each owner has

private:
  struct Request {
    std::shared_ptr<CoolTimeInfo> info;
    bool add;
  };

  void handleOnUpdate();
  void request(Request request);
  void carryOut(const Request& request);
  void carryOutWaiting();

  std::vector<std::shared_ptr<CoolTimeInfo>> coolTimeInfoList_;

  std::mutex mutex_;
  std::vector<Request> waiting_;  // from other threads
};

}  // namespace Ostra
