#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "channels/DeviceSDKs.h"

namespace Ostra {

struct PushInfoTableItem;

// Reminders that the player's device shows while the game is closed. In each of the next five periods of two hours
// there is at most one reminder. Later reminders are left out. The table PushInfo has their texts.
struct PushManager {
  // The reasons for a reminder, as in the column PushType of the table PushInfo. Names such as threeDays say how long
  // the game has been closed. These reminders are never shown, because they are due later than in ten hours.
  enum PUSH_TYPE : int32_t {
    goldMine,   // all gold mines are full
    oilWell,    // all farms are full
    forenoon,   // lunchtime; the column PushTime contains the time of day
    afternoon,  // dinner time; the column PushTime contains the time of day
    vitality,   // the action points are full
    threeDays,
    sevenDays,
    tenDays,
    shieldEnd,        // the city's shield has ended
    shieldRemaining,  // the city's shield ends soon
    oneDays,
    twoDays,
    fiveDays,
    fifteenDays,
    thirtyDays,
    freeRecruit,
    spoilsOfWar,    // the chest on the altar is open
    mainCity,       // a building is completed
    science,        // a tactic has been studied
    workshop,       // all products are made
    conscription,   // the draft of soldiers has ended
    closeAnReward,  // a reward at a fixed time of day
    exploreEnd,     // not implemented
  };

  // Called when the game ends. If the player is logged in, replaces all earlier reminders.
  static void PushLocalNotifications();

  struct DueReminder {
    const PushInfoTableItem* row = nullptr;
    double seconds = 0;
  };
  static std::vector<DueReminder> choose(std::vector<DueReminder> all);
  // Returns true if the columns PushAllDay and PushTime of the row allow its reminder at the time `at`.
  static bool IsPushNotification(const PushInfoTableItem& row, WallTime at);
  // Returns the seconds from `now` until the next time with this hour and minute, such as "9.30" for half past nine.
  // The result can be about a minute too long, because the seconds of `now` are ignored.
  static double secondsToTime(const std::string& hourAndMinute, WallTime now);
};

}  // namespace Ostra
