#pragma once

#include <cstdint>

namespace Ostra::rules {

// There is no honour in beating the weak: a town hall may be one level below one's own.
constexpr bool isWorthy(int32_t hall, int32_t ownHall) { return hall >= ownHall - 1; }

}  // namespace Ostra::rules
