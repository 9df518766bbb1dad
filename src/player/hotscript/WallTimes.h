#pragma once

#include "values/Type.h"
#include "world/Clock.h"

namespace Ostra {

// Times are milliseconds since 1970 in scripts. Whoever describes a member with one needs this header: else the program
// has two ideas of them, and keeps either.
template <>
struct Ops<WallTime> : PlainOps {
  static void read(const Json& from, WallTime& to, Reading& reading) {
    int64_t milliseconds = 0;
    Ops<int64_t>::read(from, milliseconds, reading);
    to = WallTime(std::chrono::milliseconds(milliseconds));
  }
  static Json write(const WallTime& from) { return toValue(from).whole(); }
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
