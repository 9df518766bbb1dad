#pragma once

#include "objects/Component.h"

namespace Ostra {

// Calls a function several times, evenly distributed over a duration. Then removes itself from its object.
class PeriodUpdater : public Component {
public:
  int32_t PeriodNumber = 0;
  float NeedTime = 0, DelayTime = 0;  // the total duration and the delay before it, in seconds
  Callback<int32_t> UpdateFn;         // receives the number of the call, from 0
  float PeriodTime = 0;
  bool IsRun = false;

  void Begin(int32_t periodNumber, float needTime, float delayTime, Callback<int32_t> updateFn);
  void onFrame() override;

private:
  Routine waitForDelay();

  float onePeriodTime_ = 0;
  int32_t addPeriodNumber_ = 0;
};

}  // namespace Ostra
