#include "rules/Prices.h"

#include <cmath>
#include <span>

#include "rules/Constants.h"
#include "values/Geometry.h"

namespace Ostra::rules {

namespace {

// Describes how a price in gems rises with a quantity of time or resources.
struct PriceStepsByQuantity {
  // Quantities at which the price per additional unit changes, in ascending order.
  std::span<const int32_t> from;
  const char *cost, *divisor;
  double unitsOfDivisor;  // 60 if the quantity is in seconds and `divisor` is in minutes; else 1
};

constexpr int32_t kTimes[] = {60, 3600, 86400, 604800};
constexpr int32_t kAmounts[] = {100, 1000, 10'000, 100'000, 1'000'000, 10'000'000};
constexpr PriceStepsByQuantity kTimeSteps{
    kTimes, "SPEED_UP_DIAMOND_COST_{}_SECOND", "SPEED_UP_DIAMOND_DIVISOR_{}_SECOND", 60};
constexpr PriceStepsByQuantity kAmountSteps{kAmounts, "RESOURCE_DIAMOND_COST_{}", "RESOURCE_DIAMOND_DIVISOR_{}", 1};

int32_t priceOf(double quantity, const PriceStepsByQuantity& steps, const Table<globalsTableItem>& globals) {
  const auto value = [&](const char* name, int32_t step) {
    return static_cast<double>(constant(globals, fmt::format(fmt::runtime(name), step)).NumberValue);
  };
  if (!(quantity >= steps.from.front())) return toInt(value(steps.cost, steps.from.front()));
  // Finds the highest value in `from` that the quantity reaches. The last value only counts if the quantity exceeds it.
  size_t step = steps.from.size() - 1;
  if (!(quantity > steps.from[step])) do
      --step;
    while (quantity < steps.from[step]);
  const int32_t from = steps.from[step];
  const double above = (quantity - from) / (value(steps.divisor, from) * steps.unitsOfDivisor);
  return toInt(std::nearbyint(value(steps.cost, from) + above));  // rounds halves to even
}

}  // namespace

int32_t gemsForTime(double seconds, const Table<globalsTableItem>& globals) {
  return priceOf(seconds, kTimeSteps, globals);
}
int32_t gemsForResources(double amount, const Table<globalsTableItem>& globals) {
  return priceOf(amount, kAmountSteps, globals);
}

int32_t gemsToFinish(std::string_view building, double seconds, const Table<globalsTableItem>& globals) {
  const bool isNearlyDone = seconds < constant(globals, "BUILDING_FAST_TIME_LIMIT").NumberValue;
  return seconds < 1 || (isNearlyDone && building != "Gate") ? 0 : gemsForTime(seconds, globals);
}

std::string priceOfRaid(int32_t raidsToday, const Table<globalsTableItem>& globals) {
  const globalsTableItem *const free = globals.find("DAILY_PVP_TIMES"), *const price = globals.find("EX_PVP_COST_REQ");
  return free && price && raidsToday >= free->NumberValue ? std::string(price->ReqTypeValue) : "";
}

}  // namespace Ostra::rules
