#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

#include "world/FrameClock.h"

namespace Ostra {

using TimeSpan = std::chrono::microseconds;

// Converts the server's times (milliseconds since 1970 in UTC) and formats times and durations.
class TimeHelper {
public:
  static WallTime JavaLongTimeToDateTime(int64_t milliseconds);
  static int64_t DateTimeToJavaLongTime(WallTime date);
  static int64_t GetCurrentTimeUnix();               // the server's current time in milliseconds since 1970
  static int64_t GetCurrentTimeUnix(WallTime date);  // milliseconds since 1970, rounded to whole seconds

  // Returns the seconds from the server's current time to the given time; negative if that time has passed.
  static double GetCurrentToTarget(int64_t milliseconds);
  // Returns the seconds until the given time, like GetCurrentToTarget.
  static double AllSecs(int64_t milliseconds);

  // Formats how long ago a time was, by the device's clock.
  static std::string GetDateText(WallTime date);
  static std::string GetDateText2(WallTime date);

  // These functions format durations in seconds.
  static std::string ToTimeText(int32_t seconds);   // for example 1分15秒 for 75 seconds
  static std::string ToTimeText2(int32_t seconds);  // for example 01:15 for 75 seconds
  static std::string ToTimeText3(float seconds);    // for example 01:15.5 for 75.5 seconds
  static std::string ToTimeText4(int32_t seconds);  // the two largest units: 1天01小时
  static std::string ToTimeText5(int32_t seconds);  // only the largest unit
  static std::string ToTimeText6(int32_t seconds);  // in minutes, rounded up
  static std::string ToTimeText7(int32_t seconds);  // in hours, rounded up
  static std::string TimeFormatHead(int32_t seconds);

  // These functions format the time from now, by the device's clock, until the given time.
  static std::string DateDiff(int64_t milliseconds);
  static std::string DateDiffDayHour(int64_t milliseconds);
  static std::string ShowM_D_H_M(int64_t begin, int64_t end);  // formats the date and time of the start and the end

  // Returns the length of the overlap of two periods; 0 if they don't overlap.
  static TimeSpan GetOverlayTime(WallTime start0, WallTime end0, WallTime start1, WallTime end1);
  static WallTime GetMonday(WallTime date);  // local midnight of the Monday of that week

  // These functions use the device's time zone. A pattern looks like this: yyyy-MM-dd HH:mm:ss.
  static WallTime StartOfDay(WallTime date);
  static std::string FormatDate(WallTime date, std::string_view pattern);
};

namespace GameUtility {

// These functions format a duration in seconds. In the pattern, dd stands for days, hh for hours, mm for minutes and ss
// for seconds.
std::string TimeFormatDD_HH_MM_SS(int32_t seconds, std::string_view pattern);  // from one day on, seconds are left out
// If `daytohour` is true, each day counts as 24 hours. Otherwise whole days are left out.
std::string TimeFormat_HH_MM_SS(int32_t seconds, std::string_view pattern, bool daytohour);
std::string TimeFormat_MM_SS(int32_t seconds, std::string_view pattern);

// Returns local time in units of 100 ns since the year 1; -1 stays -1.
int64_t GetLocalTimeTicksByTamp(int64_t milliseconds);

}  // namespace GameUtility

}  // namespace Ostra
