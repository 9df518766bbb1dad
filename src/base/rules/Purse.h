#pragma once

#include <cstdint>
#include <limits>
#include <span>
#include <vector>

// The player's resources, and how they are distributed over the storage buildings.
namespace Ostra::rules {

constexpr int32_t kBoundless = std::numeric_limits<int32_t>::max();

// Returns the new amount. Below the capacity a gain is added in full, even if that exceeds the capacity; at the
// capacity nothing is added. A cost never leaves less than 0.
int32_t changed(int32_t held, int64_t change, int32_t capacity = kBoundless);
// Returns true if the player can buy with gems what is missing for this cost of gold or food.
constexpr bool canBuyMissing(int64_t cost, int32_t capacity) { return cost <= capacity; }
// Distributes an amount over storage buildings with these capacities. Each gets an equal share, up to its capacity. The
// rest goes to the first buildings that have room.
std::vector<int32_t> spread(int32_t amount, std::span<const int32_t> capacities);

}  // namespace Ostra::rules
