#include "rules/Production.h"

#include <algorithm>
#include <limits>

#include "values/Geometry.h"

namespace Ostra::rules {

namespace {

constexpr int64_t kHour = 3600;

double secondsBetween(WallTime from, WallTime to) { return std::chrono::duration<double>(to - from).count(); }

}  // namespace

int32_t applyModifier(float value, const ResourceAmountModifier& raise) {
  return toInt(raise.set != 0 ? raise.set : (value + raise.add) * (1 + raise.rate));
}

int32_t produced(const Producer& producer, int32_t stored, WallTime since, WallTime now,
    const ProductionSpeedUp& speedUp, const ResourceAmountModifier& raise) {
  const double faster = std::max(0., secondsBetween(std::max(since, speedUp.start), std::min(now, speedUp.end)));
  const double seconds = secondsBetween(since, now) + faster * speedUp.rate;
  // 64 bits: the intermediate result of a large mine exceeds 32 bits after two days.
  const int64_t made = static_cast<int64_t>(producer.perHour * std::max(0., seconds)) / kHour;
  return static_cast<int32_t>(
      std::min<int64_t>(int64_t{stored} + applyModifier(static_cast<float>(made), raise), producer.capacity));
}

int32_t hourlyOutput(int32_t perHour, float speedUp, const ResourceAmountModifier& raise) {
  constexpr WallTime kStart, kEnd = kStart + std::chrono::hours(1);
  return produced({perHour, std::numeric_limits<int32_t>::max()}, 0, kStart, kEnd, {kStart, kEnd, speedUp}, raise);
}

int32_t secondsToFull(const Producer& producer, int32_t stored) {
  if (producer.perHour == 0) return 0;
  return static_cast<int32_t>(int64_t{producer.capacity - stored} * kHour / producer.perHour);
}

WallTime sinceAfterUpgrade(WallTime since, WallTime begun, WallTime ended) { return since + (ended - begun); }

}  // namespace Ostra::rules
