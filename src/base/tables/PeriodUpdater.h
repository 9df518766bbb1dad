#pragma once

#include "objects/Component.h"

namespace Ostra {

// Calls a function some times, spread over a duration, then takes itself off its object.
class PeriodUpdater : public Component {
public:
  int32_t PeriodNumber = 0;
  float NeedTime = 0, DelayTime = 0;  // seconds
  Callback<int32_t> UpdateFn;         // gets the number of the call, from 0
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
