#pragma once

#include <cstdint>
#include <limits>
#include <span>
#include <vector>

// What the player holds, and where it lies.
namespace Ostra::rules {

constexpr int32_t kBoundless = std::numeric_limits<int32_t>::max();

// Below the capacity a gain counts whole, from there on not at all. A cost leaves nothing below 0.
int32_t changed(int32_t held, int64_t change, int32_t capacity = kBoundless);
// Over stores of these capacities, evenly as far as they reach.
std::vector<int32_t> spread(int32_t amount, std::span<const int32_t> capacities);

}  // namespace Ostra::rules
