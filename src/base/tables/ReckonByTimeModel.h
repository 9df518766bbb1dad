#pragma once

#include <memory>
#include <string_view>

#include "core/CoolTimeManager.h"
#include "tables/TimeHelper.h"

namespace Ostra {

// Counts down to a time on the server's clock. It checks about once per second of the game clock, so not while the time
// scale is 0.
class ReckonByTimeModel : public CallbackReceiver {
public:
  explicit ReckonByTimeModel(Callback<> finishAction);                     // set the times, then call Start()
  ReckonByTimeModel(std::string_view startMilliseconds, int32_t seconds);  // calls Start() itself
  ~ReckonByTimeModel();

  WallTime StartTime, FinishTime;
  Callback<> OnFinish;

  void Start();
  void StopNow();  // removes OnFinish without calling it

  TimeSpan LeftTime() const;  // negative after the end
  TimeSpan GetLeftTime(WallTime now) const { return FinishTime - now; }
  double GetAllSecond() const;  // seconds from start to finish

private:
  void refresh(float left);

  std::shared_ptr<CoolTimeInfo> coolTime_;
  bool isStart_ = false;
  int32_t lastSecond_ = 0;
  std::shared_ptr<const char> exists_ = std::make_shared<const char>();
};

}  // namespace Ostra
