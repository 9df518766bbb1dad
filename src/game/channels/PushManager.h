#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "channels/DeviceSDKs.h"

namespace Ostra {

struct PushInfoTableItem;

// What the player's device reminds him of while the game is closed: at most one thing in two hours, over the next ten.
// The table PushInfo has their texts.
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
    exploreEnd,  // nobody reckons it yet
  };

  static void PushLocalNotifications();  // when the game ends

  struct Due {
    const PushInfoTableItem* row = nullptr;
    double seconds = 0;
  };
  static std::vector<Due> choose(std::vector<Due> all);
  static bool IsPushNotification(const PushInfoTableItem& row, WallTime at);    // in the hours that its PushTime names
  static double secondsToTime(const std::string& hourAndMinute, WallTime now);  // "9.30", on the clock here
};

}  // namespace Ostra
