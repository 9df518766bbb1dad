#pragma once

#include <cstdint>

#include "world/Clock.h"
#include "world/Global.h"

namespace Ostra {

// When heroes can be recruited for free, and what today's cheaper recruits cost.
class RecruitModel {
public:
  static Global<WallTime> LastHeroNormalFreeTimeStamp, LastHeroSupperFreeTimeStamp;
  static Global<int32_t> HeroLargeRecruitCount, DayRecruitPreferenceCount;

  // Seconds until the next free one; 0 or less: now.
  static int32_t GetLastHeroNormalFreeTimeSeconds();
  static int32_t GetLastHeroSupperFreeTimeSeconds();

  static int32_t GetDayPreferenceRecruitCost();
  static int32_t GetDayPreferenceRecruitMaxNum();
  static bool GetIsCanDayRecruit();

  static int32_t HeroSoulReruitCount();  // today's
  static void HeroSoulReruitCount(int32_t count);
  static bool IsCanHeroSoulRecruit();  // true once today's are used up
};

}  // namespace Ostra
