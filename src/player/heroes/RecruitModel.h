#pragma once

#include <cstdint>

#include "world/FrameClock.h"
#include "world/Global.h"

namespace Ostra {

// The times until the player can recruit heroes for free, and the price of today's cheaper recruits.
class RecruitModel {
public:
  static Global<WallTime> LastHeroNormalFreeTimeStamp, LastHeroSupperFreeTimeStamp;
  static Global<int32_t> HeroLargeRecruitCount, DayRecruitPreferenceCount;

  // Seconds until the next free recruit; 0 or less: it is available.
  static int32_t GetLastHeroNormalFreeTimeSeconds();
  static int32_t GetLastHeroSupperFreeTimeSeconds();

  static int32_t GetDayPreferenceRecruitCost();
  static int32_t GetDayPreferenceRecruitMaxNum();
  static bool GetIsCanDayRecruit();

  static int32_t HeroSoulReruitCount();  // number of heroes that the player has recruited with hero souls today
  static void HeroSoulReruitCount(int32_t count);
  // Returns true if today's recruits are used up. The name says the opposite.
  static bool IsCanHeroSoulRecruit();
};

}  // namespace Ostra
