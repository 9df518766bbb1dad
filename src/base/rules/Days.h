#pragma once

#include <chrono>
#include <cstdint>

#include "world/FrameClock.h"

// Days and weeks of the game. They start at midnight in UTC+8 for all players, whatever the time zone of the device or
// of the service.
namespace Ostra::rules {

constexpr std::chrono::hours kGameTimeZone{8};  // UTC+8
constexpr int64_t kDaysOfFirstWeek = 3;         // days from Monday to 1 January 1970, which was a Thursday

constexpr int64_t dayOf(WallTime time) {
  return std::chrono::floor<std::chrono::days>(time + kGameTimeZone).time_since_epoch().count();
}
constexpr WallTime midnight(int64_t day) { return WallTime(std::chrono::days(day)) - kGameTimeZone; }

// Returns the end of an offer that runs for some days. The day on which it begins is the first day.
constexpr WallTime endAfterDays(WallTime begun, int32_t days) { return midnight(dayOf(begun) + days); }

constexpr int64_t weekOf(WallTime time) { return (dayOf(time) + kDaysOfFirstWeek) / 7; }  // weeks start on Monday
constexpr WallTime beginningOfWeek(int64_t week) { return midnight(week * 7 - kDaysOfFirstWeek); }

}  // namespace Ostra::rules
