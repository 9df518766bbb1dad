#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "channels/DeviceSDKs.h"

namespace Ostra {

struct PushInfoTableItem;

// Reminders that the player's device shows while the game is closed. There is at most one in each of the next five
// periods of two hours. The table PushInfo has their texts.
struct PushManager {
  enum PUSH_TYPE : int32_t {
    goldMine,
    oilWell,
    forenoon,
    afternoon,
    vitality,
    threeDays,
    sevenDays,
    tenDays,
    shieldEnd,
    shieldRemaining,
    oneDays,
    twoDays,
    fiveDays,
    fifteenDays,
    thirtyDays,
    freeRecruit,
    spoilsOfWar,
    mainCity,
    science,
    workshop,
    conscription,
    closeAnReward,
    exploreEnd,  // not implemented
  };

  static void PushLocalNotifications();  // called when the game ends

  struct Due {
    const PushInfoTableItem* row = nullptr;
    double seconds = 0;
  };
  static std::vector<Due> choose(std::vector<Due> all);
  // True: `at` is within the hours of the column PushTime.
  static bool IsPushNotification(const PushInfoTableItem& row, WallTime at);
  // Returns the seconds until this local time; format: "9.30".
  static double secondsToTime(const std::string& hourAndMinute, WallTime now);
};

}  // namespace Ostra
