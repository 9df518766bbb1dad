#include "tables/PeriodUpdater.h"

namespace Ostra {

void PeriodUpdater::Begin(int32_t periodNumber, float needTime, float delayTime, Callback<int32_t> updateFn) {
  PeriodNumber = periodNumber;
  NeedTime = needTime;
  DelayTime = delayTime;
  UpdateFn = std::move(updateFn);
  if (PeriodNumber <= 0) return destroy(this);
  PeriodTime = NeedTime / static_cast<float>(PeriodNumber);
  start(waitForDelay());
}

Routine PeriodUpdater::waitForDelay() {
  if (DelayTime != 0) co_await seconds(DelayTime);
  IsRun = true;
}

void PeriodUpdater::onFrame() {
  if (!IsRun) return;
  onePeriodTime_ += World::current().clock.delta();
  if (onePeriodTime_ <= PeriodTime) return;
  onePeriodTime_ = 0;
  UpdateFn(addPeriodNumber_);
  if (++addPeriodNumber_ < PeriodNumber) return;
  IsRun = false;
  destroy(this);
}

const MemberTable<PeriodUpdater> kPeriodUpdater =
    Members<&PeriodUpdater::PeriodNumber, &PeriodUpdater::NeedTime, &PeriodUpdater::DelayTime, &PeriodUpdater::UpdateFn,
        &PeriodUpdater::PeriodTime, &PeriodUpdater::IsRun, &PeriodUpdater::Begin>{};

}  // namespace Ostra
