#include "Calendar.h"

#include <ctime>

namespace Ostra {

constexpr int64_t kDaysOfWeekBefore = 3;  // the first of January 1970 was a Thursday

int64_t dayOf(WallTime time) {
  const std::time_t seconds = std::chrono::floor<std::chrono::seconds>(time).time_since_epoch().count();
  std::tm local{};
  localtime_r(&seconds, &local);
  local.tm_isdst = 0;
  return timegm(&local) / (24 * 60 * 60);
}

int64_t weekOf(WallTime time) { return (dayOf(time) + kDaysOfWeekBefore) / 7; }

WallTime beginningOfWeek(int64_t week) {
  std::tm monday{};
  monday.tm_year = 70;
  monday.tm_mday = static_cast<int>(1 + week * 7 - kDaysOfWeekBefore);
  monday.tm_isdst = -1;
  return WallTime(std::chrono::seconds(std::mktime(&monday)));
}

}  // namespace Ostra
