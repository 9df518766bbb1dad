#include "state/CityPropertyValueData.h"

#include "core/EventHelper.h"
#include "net/XqProtocol.h"
#include "net/messages/ServerRecords.h"
#include "rules/Daily.h"
#include "state/JsonNeeds.h"
#include "state/PlayerDataReset.h"
#include "world/Log.h"

namespace Ostra::GameData {

namespace {

CityPropertyValueData& properties() { return CityPropertyValueData::Instance(); }

void beginDay() {
  using Counter = CityPropertyValueType;
  for (auto& [name, value] : properties().propertyIntValue)
    if (rules::isDailyCounter(name)) value = 0;
  // OnUpdate is only raised for these counters, even if the server hasn't sent them.
  for (const char* const name :
      {Counter::DailyExpeditionResetTimes, Counter::DailyExpeditionResetTimesByReq, Counter::DailyPvpTimes,
          Counter::SupportTimes, Counter::DailyBattleCityPvpTimes, Counter::DailyBattleCityPvpBuyTimes})
    properties().SetIntValue(name, 0);
  properties().SetTimesDailyTimes(Counter::Train_Req_Times, 0);
}

const PlayerDataReset kProperties({
    .clear =
        [] {
          reset(properties().propertyTimesMap, properties().propertyIntValue, properties().propertyLongValue,
              properties().propertyStringValue);
        },
    .beginDay = &beginDay,
});

}  // namespace

void CityPropertyValueData::Load(const Json& city) {
  const auto read = [&](const char* key, auto& values) {
    XqProtocol::StrictReading reading(key);
    values.clear();
    TypeConverter<std::decay_t<decltype(values)>>::read(needJson(city, key), values, reading);
  };
  read("propertyTimesMap", propertyTimesMap);
  read("propertyIntValue", propertyIntValue);
  read("propertyLongValue", propertyLongValue);
  read("propertyStringValue", propertyStringValue);
}

void CityPropertyValueData::Update(const CityValueMessage& message) {
  if (message.type != "Long") return Log::error("数据类型未处理!!!");
  SetLongValue(message.key, jsonInteger<int64_t>(Json(message.value)));
}

void CityPropertyValueData::SetIntValue(const std::string& key, int32_t value) {
  propertyIntValue[key] = value;
  EventHelper::Do(OnUpdate, key);
}
void CityPropertyValueData::SetLongValue(const std::string& key, int64_t value) {
  propertyLongValue[key] = value;
  EventHelper::Do(OnUpdate, key);
}
void CityPropertyValueData::SetStringValue(const std::string& key, std::string value) {
  propertyStringValue[key] = std::move(value);
  EventHelper::Do(OnUpdate, key);
}

TimesVO& CityPropertyValueData::GetTimes(const std::string& key) {
  TimesVO& times = propertyTimesMap[key];
  times.codeName = key;
  return times;
}

const MemberTable<CityPropertyValueType> kCityPropertyValueType = Members<&CityPropertyValueType::LoginDay,
    &CityPropertyValueType::ContinueLoginDay, &CityPropertyValueType::BattleMaxGold,
    &CityPropertyValueType::BattleMaxOil, &CityPropertyValueType::ResetTownHallLevel, &CityPropertyValueType::Honor,
    &CityPropertyValueType::HonorRank, &CityPropertyValueType::ArenaRank, &CityPropertyValueType::FirstBattle,
    &CityPropertyValueType::BattleProtectFlag, &CityPropertyValueType::CreateTime, &CityPropertyValueType::LoginTime,
    &CityPropertyValueType::OnlineTime, &CityPropertyValueType::SignTime, &CityPropertyValueType::CoolDownTime,
    &CityPropertyValueType::TimeButtonCoolDown, &CityPropertyValueType::UpdateTreeTime,
    &CityPropertyValueType::NextDayZeroTime, &CityPropertyValueType::LastRewardStageTime,
    &CityPropertyValueType::lastBattleShare, &CityPropertyValueType::Max_Instance_ID, &CityPropertyValueType::NowGuide,
    &CityPropertyValueType::NowBuildingLineUpKey, &CityPropertyValueType::Train_Req_Times,
    &CityPropertyValueType::Social1ShareCount, &CityPropertyValueType::Social2ShareCount,
    &CityPropertyValueType::Social3ShareCount, &CityPropertyValueType::Sign_Info, &CityPropertyValueType::MightRank,
    &CityPropertyValueType::MaxMight, &CityPropertyValueType::MaxHonor, &CityPropertyValueType::ClanTask,
    &CityPropertyValueType::DailyPvpTimes, &CityPropertyValueType::SupportTimes,
    &CityPropertyValueType::DailySmelterSmeltTimes, &CityPropertyValueType::DailyTrainHero10Times,
    &CityPropertyValueType::DailyHeroDrinkTimes, &CityPropertyValueType::DailyExpeditionResetTimes,
    &CityPropertyValueType::DailyExpeditionResetTimesByReq, &CityPropertyValueType::DailyPartyAddTimes,
    &CityPropertyValueType::DailyBattleCityPvpTimes, &CityPropertyValueType::DailyBattleCityPvpBuyTimes,
    &CityPropertyValueType::DailyOneEatChickenTimes, &CityPropertyValueType::DailyTwoEatChickenTimes,
    &CityPropertyValueType::DailyThreeEatChickenTimes, &CityPropertyValueType::DailyLegionAddNPCTimes,
    &CityPropertyValueType::FortuneCatGrade, &CityPropertyValueType::FortuneCatLastValue,
    &CityPropertyValueType::GIFT_WEEK_VIP_RESET_TIME, &CityPropertyValueType::DailyCapitalMeetNum,
    &CityPropertyValueType::CapitalCurrentRewardNum, &CityPropertyValueType::MaxForce,
    &CityPropertyValueType::User_Book_Force_Level, &CityPropertyValueType::User_Book_Stone_Level,
    &CityPropertyValueType::LeaveClanTime, &CityPropertyValueType::DailyLianjinTimes,
    &CityPropertyValueType::FirstTrainHero10, &CityPropertyValueType::DailyArenaBuyTimes,
    &CityPropertyValueType::DailyArenaTimes, &CityPropertyValueType::DailySearchEnemyFreeTimes,
    &CityPropertyValueType::DailyTreasureFreeRefreshTimes>{};
const MemberTable<TimesVO> kTimesVO = Members<&TimesVO::codeName, &TimesVO::allTimes, &TimesVO::dailyTimes>{};
const MemberTable<CityPropertyValueData> kCityPropertyValueData =
    Members<&CityPropertyValueData::Instance, &CityPropertyValueData::propertyTimesMap,
        &CityPropertyValueData::propertyIntValue, &CityPropertyValueData::propertyLongValue,
        &CityPropertyValueData::propertyStringValue, &CityPropertyValueData::OnUpdate, &CityPropertyValueData::Load,
        &CityPropertyValueData::Update, &CityPropertyValueData::GetIntValue, &CityPropertyValueData::GetLongValue,
        &CityPropertyValueData::GetStringValue, &CityPropertyValueData::SetIntValue,
        &CityPropertyValueData::SetLongValue, &CityPropertyValueData::SetStringValue, &CityPropertyValueData::GetTimes,
        &CityPropertyValueData::SetTimesDailyTimes, &CityPropertyValueData::SetTimesAllTimes>{};

}  // namespace Ostra::GameData
