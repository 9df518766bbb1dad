#pragma once

#include <string>
#include <string_view>

#include "world/FrameClock.h"

namespace Ostra {

struct TimeCountTableItem;

// Features that start when the player reaches a level, and end after some days or at a higher level. Each row of the
// table TimeCount describes a feature.
struct TimeCountHelper {
  enum class Status : int32_t { NoStart, Playing, End, Error = 10 };

  // Returns the key under which CityPropertyValueData stores the start time of the feature `row`.
  static std::string GetTimeMarkKey(const TimeCountTableItem& row);
  // Returns the start time of the feature `row`. If the feature hasn't started yet, returns WallTime::min().
  static WallTime GetMarkTime(const TimeCountTableItem& row);
  // Returns the time at which the days of the feature `row` are over. If the player reaches `OverLevel` first, the
  // feature ends earlier. WallTime::max(): the days aren't limited. WallTime::min(): the feature hasn't started yet.
  static WallTime GetOverTime(const TimeCountTableItem& row);
  static Status GetStatus(Status status, const TimeCountTableItem& row, WallTime overTime);
  static bool IsUnlock(std::string_view listID);  // whether the feature is running; true if the table has no such row
  // Updates `status` and returns whether the feature is running. A feature that has ended stays ended.
  static bool IsUnlock(Status& status, const TimeCountTableItem& row, WallTime overTime);
};

}  // namespace Ostra
