#pragma once

#include <cstdint>

#include "world/Clock.h"
#include "world/Global.h"

namespace Ostra {

// The waiting times until free recruits of heroes, and the price of today's cheaper recruits.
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

  static int32_t HeroSoulReruitCount();  // number of today's recruits for hero souls
  static void HeroSoulReruitCount(int32_t count);
  // Returns true if today's recruits are used up. The name says the opposite.
  static bool IsCanHeroSoulRecruit();
};

}  // namespace Ostra
