#pragma once

#include <chrono>
#include <cstdint>

#include "world/Clock.h"

// When a day and a week of the game begin: for everybody at once, at midnight in its home. Neither the player's device
// nor the service's has a say, wherever they are.
namespace Ostra::rules {

constexpr std::chrono::hours kHome{8};   // ahead of UTC
constexpr int64_t kDaysOfFirstWeek = 3;  // the first of January 1970 was a Thursday

constexpr int64_t dayOf(WallTime time) {
  return std::chrono::floor<std::chrono::days>(time + kHome).time_since_epoch().count();
}
constexpr int64_t weekOf(WallTime time) { return (dayOf(time) + kDaysOfFirstWeek) / 7; }  // from Monday on
constexpr WallTime beginningOfWeek(int64_t week) {
  return WallTime(std::chrono::days(week * 7 - kDaysOfFirstWeek)) - kHome;
}

}  // namespace Ostra::rules
