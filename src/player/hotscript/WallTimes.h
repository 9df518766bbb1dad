#pragma once

#include "values/Type.h"
#include "world/Clock.h"

namespace Ostra {

// Times are milliseconds since 1970 in scripts.
template <>
struct Ops<WallTime> : PlainOps {
  static Value toValue(const WallTime& from) {
    return std::chrono::duration_cast<std::chrono::milliseconds>(from.time_since_epoch()).count();
  }
  static void fromValue(const Value& from, WallTime& to) {
    int64_t milliseconds = 0;
    Ops<int64_t>::fromValue(from, milliseconds);
    to = WallTime(std::chrono::milliseconds(milliseconds));
  }
};

}  // namespace Ostra
