#pragma once

#include <string>
#include <string_view>

#include "world/Clock.h"

namespace Ostra {

struct TimeCountTableItem;

// Features that run for some days after the player has reached a level. Based on the table TimeCount.
struct TimeCountHelper {
  enum class Status : int32_t { NoStart, Playing, End, Error = 10 };

  static std::string GetTimeMarkKey(const TimeCountTableItem& row);  // under which the server keeps when it began
  static WallTime GetMarkTime(const TimeCountTableItem& row);        // the earliest time before that
  static WallTime GetOverTime(const TimeCountTableItem& row);  // midnight in UTC+8; the latest time: it never ends
  static Status GetStatus(Status status, const TimeCountTableItem& row, WallTime overTime);
  static bool IsUnlock(std::string_view listID);  // whether it is running; true if there is no such row
  // An ended feature stays ended.
  static bool IsUnlock(Status& status, const TimeCountTableItem& row, WallTime overTime);
};

}  // namespace Ostra
