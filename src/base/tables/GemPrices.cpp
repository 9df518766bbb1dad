#include "tables/GemPrices.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "tables/Globals.h"
#include "values/Geometry.h"

namespace Ostra::GameUtility {

namespace {

// Each step has a price, and how much beyond it costs a gem more. The last one begins behind its own amount.
template <size_t Count>
int32_t price(
    double amount, const std::array<int32_t, Count>& steps, const char* prefix, const char* suffix, int32_t unit) {
  int32_t step = steps.front();
  for (const int32_t next : steps)
    if (next == steps.back() ? amount > next : amount >= next) step = next;
  const auto global = [&](const char* what) {
    return Globals::number(fmt::format("{}_{}_{}{}", prefix, what, step, suffix));
  };
  const double cost = global("COST");
  if (!(amount > step)) return toInt(cost);
  return toInt(
      std::nearbyint(cost + (amount - step) / (1.0 * std::max(global("DIVISOR"), 1) * unit)));  // halves to even
}

constexpr std::array kTimes = {60, 3600, 86400, 604800};
constexpr std::array kAmounts = {100, 1000, 10'000, 100'000, 1'000'000, 10'000'000};

}  // namespace

int32_t Time2Gem(double seconds) { return price(seconds, kTimes, "SPEED_UP_DIAMOND", "_SECOND", 60); }
int32_t Res2Gem(int32_t amount) { return price(amount, kAmounts, "RESOURCE_DIAMOND", "", 1); }

}  // namespace Ostra::GameUtility
