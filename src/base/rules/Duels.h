#pragma once

#include <cstdint>

namespace Ostra::rules {

// Players may only challenge opponents whose town hall is at most one level lower than their own: beating weaker
// players must not earn honour.
constexpr bool isWorthyOpponent(int32_t hall, int32_t ownHall) { return hall >= ownHall - 1; }

}  // namespace Ostra::rules
