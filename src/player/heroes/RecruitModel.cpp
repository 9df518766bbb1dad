#include "heroes/RecruitModel.h"

#include "core/Session.h"
#include "rules/JobTimes.h"
#include "state/CityPropertyValueData.h"
#include "state/PlayerDataReset.h"
#include "state/VipData.h"
#include "tables/Globals.h"
#include "world/FrameClock.h"

namespace Ostra {

namespace {

int32_t secondsUntil(WallTime last, std::string_view pause) {
  return rules::secondsToFree(last, session().serverNow(), Globals::number(pause));
}

auto& values() { return GameData::CityPropertyValueData::Instance(); }
int32_t privilege(const char* type) { return VipJurisdictionManager::Instance().GetVipJurisdictionValue(type); }

const PlayerDataReset kRecruits({
    .clear =
        [] {
          reset(*RecruitModel::LastHeroNormalFreeTimeStamp, *RecruitModel::LastHeroSupperFreeTimeStamp,
              *RecruitModel::HeroLargeRecruitCount, *RecruitModel::DayRecruitPreferenceCount);
        },
    .beginDay = [] { *RecruitModel::DayRecruitPreferenceCount = 0; },
});

}  // namespace

Global<WallTime> RecruitModel::LastHeroNormalFreeTimeStamp, RecruitModel::LastHeroSupperFreeTimeStamp;
Global<int32_t> RecruitModel::HeroLargeRecruitCount, RecruitModel::DayRecruitPreferenceCount;

int32_t RecruitModel::GetLastHeroNormalFreeTimeSeconds() {
  return secondsUntil(*LastHeroNormalFreeTimeStamp, "HERO_MIDTIME");
}
int32_t RecruitModel::GetLastHeroSupperFreeTimeSeconds() {
  return secondsUntil(*LastHeroSupperFreeTimeStamp, "HERO_LARGETIME");
}

int32_t RecruitModel::GetDayPreferenceRecruitCost() {
  return rules::nextPrice(Globals::number("TRAIN_HERO_SMALL_NUM"), Globals::number("TRAIN_HERO_SMALL_COUNT_ADD"),
      *DayRecruitPreferenceCount);
}
int32_t RecruitModel::GetDayPreferenceRecruitMaxNum() {
  return privilege(VipJurisdictionType::TrainHeroSmallDailyTimes);
}
bool RecruitModel::GetIsCanDayRecruit() { return *DayRecruitPreferenceCount < GetDayPreferenceRecruitMaxNum(); }

int32_t RecruitModel::HeroSoulReruitCount() {
  return values().GetTimes(CityPropertyValueType::Train_Req_Times).dailyTimes;
}
void RecruitModel::HeroSoulReruitCount(int32_t count) {
  values().SetTimesDailyTimes(CityPropertyValueType::Train_Req_Times, count);
}
bool RecruitModel::IsCanHeroSoulRecruit() {
  return HeroSoulReruitCount() >= privilege(VipJurisdictionType::vipWuhunSummonTimes);
}

const MemberTable<RecruitModel> kRecruitModel = {
    Members<&RecruitModel::LastHeroNormalFreeTimeStamp, &RecruitModel::LastHeroSupperFreeTimeStamp,
        &RecruitModel::HeroLargeRecruitCount, &RecruitModel::DayRecruitPreferenceCount,
        &RecruitModel::GetLastHeroNormalFreeTimeSeconds, &RecruitModel::GetLastHeroSupperFreeTimeSeconds,
        &RecruitModel::GetDayPreferenceRecruitCost, &RecruitModel::GetDayPreferenceRecruitMaxNum,
        &RecruitModel::GetIsCanDayRecruit, taking<>(&RecruitModel::HeroSoulReruitCount),
        taking<int32_t>(&RecruitModel::HeroSoulReruitCount), &RecruitModel::IsCanHeroSoulRecruit>{},
    {"GetDayRecruitPreferenceCount", +[] { return *RecruitModel::DayRecruitPreferenceCount; }},
    {"GetHeroLargeRecruitCount", +[] { return *RecruitModel::HeroLargeRecruitCount; }},
    {"GetHeroSoulReruitCount", +[] { return RecruitModel::HeroSoulReruitCount(); }},
    {"SetLastHeroNormalFreeTimeStamp", +[](WallTime time) { *RecruitModel::LastHeroNormalFreeTimeStamp = time; }},
    {"SetLastHeroSupperFreeTimeStamp", +[](WallTime time) { *RecruitModel::LastHeroSupperFreeTimeStamp = time; }},
    {"SetDayRecruitPreferenceCount", +[](int32_t count) { *RecruitModel::DayRecruitPreferenceCount = count; }},
    {"SetHeroLargeRecruitCount", +[](int32_t count) { *RecruitModel::HeroLargeRecruitCount = count; }},
    {"SetHeroSoulReruitCount", +[](int32_t count) { RecruitModel::HeroSoulReruitCount(count); }},
};

}  // namespace Ostra
