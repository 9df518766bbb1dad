#pragma once

#include <chrono>
#include <cstdint>

#include "world/FrameClock.h"

namespace Ostra {
struct att_recover_autoTableItem;
}

// Points that refill over time.
namespace Ostra::rules {

struct RefillingPoints {
  int32_t num = 0;
  WallTime recovered;  // start of the interval until the next refill
  friend bool operator==(const RefillingPoints&, const RefillingPoints&) = default;
};

// Returns the maximum number of points. Buffs, which can raise it, aren't included.
int32_t pointCapacity(const att_recover_autoTableItem& row, int32_t level, int32_t featLevel);
// Adds the refills that were due until `now`, up to the capacity. Points above the capacity are kept.
RefillingPoints refilled(
    RefillingPoints held, int32_t capacity, int32_t each, std::chrono::seconds interval, WallTime now);

}  // namespace Ostra::rules
