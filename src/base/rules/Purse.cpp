#include "rules/Purse.h"

#include <algorithm>

namespace Ostra::rules {

int32_t changed(int32_t held, int64_t change, int32_t capacity) {
  if (change >= 0 && held >= capacity) return held;
  return static_cast<int32_t>(std::clamp<int64_t>(held + change, 0, kBoundless));
}

std::vector<int32_t> spread(int32_t amount, std::span<const int32_t> capacities) {
  std::vector<int32_t> held;
  if (capacities.empty()) return held;
  const int32_t share = std::max(0, amount) / static_cast<int32_t>(capacities.size());
  int32_t left = std::max(0, amount);
  for (const int32_t capacity : capacities) {
    held.push_back(std::min(share, capacity));
    left -= held.back();
  }
  for (size_t i = 0; i < held.size() && left > 0; ++i) {
    const int32_t more = std::min(left, capacities[i] - held[i]);
    held[i] += more;
    left -= more;
  }
  return held;
}

}  // namespace Ostra::rules
