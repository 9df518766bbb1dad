#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

#include "world/Clock.h"

namespace Ostra {

using TimeSpan = std::chrono::microseconds;

// Times as the server sends them (milliseconds since 1970 in UTC), and every text that says a time or a duration.
class TimeHelper {
public:
  static WallTime JavaLongTimeToDateTime(int64_t milliseconds);
  static int64_t DateTimeToJavaLongTime(WallTime date);
  static int64_t GetCurrentTimeUnix();               // now, on the server's clock
  static int64_t GetCurrentTimeUnix(WallTime date);  // in whole seconds, halves to even

  static double GetCurrentToTarget(int64_t milliseconds);  // seconds from the server's now; below 0 when it is past
  static double AllSecs(int64_t milliseconds);             // the same

  // How long ago something was, by the device's clock.
  static std::string GetDateText(WallTime date);
  static std::string GetDateText2(WallTime date);

  // Durations in seconds.
  static std::string ToTimeText(int32_t seconds);   // 1分15秒
  static std::string ToTimeText2(int32_t seconds);  // 01:15
  static std::string ToTimeText3(float seconds);    // 01:15.5
  static std::string ToTimeText4(int32_t seconds);  // the two largest units: 1天01小时
  static std::string ToTimeText5(int32_t seconds);  // the largest unit
  static std::string ToTimeText6(int32_t seconds);  // minutes, rounded up
  static std::string ToTimeText7(int32_t seconds);  // hours, rounded up
  static std::string TimeFormatHead(int32_t seconds);

  // From the device's now to then.
  static std::string DateDiff(int64_t milliseconds);
  static std::string DateDiffDayHour(int64_t milliseconds);
  static std::string ShowM_D_H_M(int64_t begin, int64_t end);

  static TimeSpan GetOverlayTime(WallTime start0, WallTime end0, WallTime start1, WallTime end1);
  static WallTime GetMonday(WallTime date);  // 0:00 of the Monday of that week, here

  // In the device's time zone: where its days begin, and a date written as the pattern says: yyyy-MM-dd HH:mm:ss.
  static WallTime StartOfDay(WallTime date);
  static std::string FormatDate(WallTime date, std::string_view pattern);
};

namespace GameUtility {

// Durations in seconds, filled into a text in which dd, hh, mm and ss stand for the fields.
std::string TimeFormatDD_HH_MM_SS(int32_t seconds, std::string_view pattern);  // from a day on without the seconds
std::string TimeFormat_HH_MM_SS(int32_t seconds, std::string_view pattern, bool daytohour);
std::string TimeFormat_MM_SS(int32_t seconds, std::string_view pattern);

// Units of 100 ns since the year 1, by the clock on the wall here; -1 stays -1.
int64_t GetLocalTimeTicksByTamp(int64_t milliseconds);

}  // namespace GameUtility

}  // namespace Ostra
