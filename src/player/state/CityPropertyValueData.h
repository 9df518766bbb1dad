#pragma once

#include <cstdint>
#include <string>

#include "core/Singletons.h"
#include "values/Json.h"
#include "values/OrderedMap.h"
#include "world/Event.h"

namespace Ostra {

struct CityValueMessage;

struct CityPropertyValueType {  // keys of the values in CityPropertyValueData
  static constexpr const char* LoginDay = "LoginDay";
  static constexpr const char* ContinueLoginDay = "ContinueLoginDay";
  static constexpr const char* BattleMaxGold = "BattleMaxGold";
  static constexpr const char* BattleMaxOil = "BattleMaxOil";
  static constexpr const char* ResetTownHallLevel = "ResetTownHallLevel";
  static constexpr const char* Honor = "Honor";
  static constexpr const char* HonorRank = "HonorRank";
  static constexpr const char* ArenaRank = "ArenaRank";
  static constexpr const char* FirstBattle = "FirstBattle";
  static constexpr const char* BattleProtectFlag = "BattleProtectFlag";
  static constexpr const char* CreateTime = "CreateTime";
  static constexpr const char* LoginTime = "LoginTime";
  static constexpr const char* OnlineTime = "OnlineTime";
  static constexpr const char* SignTime = "SignTime";
  static constexpr const char* CoolDownTime = "CoolDownTime";
  static constexpr const char* TimeButtonCoolDown = "TimeButtonCoolDown";
  static constexpr const char* UpdateTreeTime = "UpdateTreeTime";
  static constexpr const char* NextDayZeroTime = "NextDayZeroTime";
  static constexpr const char* LastRewardStageTime = "LastRewardStageTime";
  static constexpr const char* lastBattleShare = "lastBattleShare";
  static constexpr const char* Max_Instance_ID = "Max_Instance_ID";
  static constexpr const char* NowGuide = "NowGuide";
  static constexpr const char* NowBuildingLineUpKey = "NowBuildingLineUpKey";
  static constexpr const char* Train_Req_Times = "Train_Req_Times";
  static constexpr const char* Social1ShareCount = "Social1ShareCount";
  static constexpr const char* Social2ShareCount = "Social2ShareCount";
  static constexpr const char* Social3ShareCount = "Social3ShareCount";
  static constexpr const char* Sign_Info = "Sign_Info";
  static constexpr const char* MightRank = "MightRank";
  static constexpr const char* MaxMight = "MaxMight";
  static constexpr const char* MaxHonor = "MaxHonor";
  static constexpr const char* ClanTask = "ClanTask";
  static constexpr const char* DailyPvpTimes = "DailyPvpTimes";
  static constexpr const char* SupportTimes = "SupportTimes";
  static constexpr const char* DailySmelterSmeltTimes = "DailySmelterSmeltTimes";
  static constexpr const char* DailyTrainHero10Times = "DailyTrainHero10Times";
  static constexpr const char* DailyHeroDrinkTimes = "DailyHeroDrinkTimes";
  static constexpr const char* DailyExpeditionResetTimes = "DailyExpeditionResetTimes";
  static constexpr const char* DailyExpeditionResetTimesByReq = "DailyExpeditionResetTimesByReq";
  static constexpr const char* DailyPartyAddTimes = "DailyPartyAddTimes";
  static constexpr const char* DailyBattleCityPvpTimes = "DailyBattleCityPvpTimes";
  static constexpr const char* DailyBattleCityPvpBuyTimes = "DailyBattleCityPvpBuyTimes";
  static constexpr const char* DailyOneEatChickenTimes = "DailyOneEatChickenTimes";
  static constexpr const char* DailyTwoEatChickenTimes = "DailyTwoEatChickenTimes";
  static constexpr const char* DailyThreeEatChickenTimes = "DailyThreeEatChickenTimes";
  static constexpr const char* DailyLegionAddNPCTimes = "DailyLegionAddNPCTimes";
  static constexpr const char* FortuneCatGrade = "FortuneCatGrade";
  static constexpr const char* FortuneCatLastValue = "FortuneCatLastValue";
  static constexpr const char* GIFT_WEEK_VIP_RESET_TIME = "GiftWeekVIPResetTime";
  static constexpr const char* DailyCapitalMeetNum = "DailyCapitalMeetNum";
  static constexpr const char* CapitalCurrentRewardNum = "CapitalCurrentRewardNum";
  static constexpr const char* MaxForce = "MaxForce";
  static constexpr const char* User_Book_Force_Level = "User_Book_Force_Level";
  static constexpr const char* User_Book_Stone_Level = "User_Book_Stone_Level";
  static constexpr const char* LeaveClanTime = "LeaveClanTime";
  static constexpr const char* DailyLianjinTimes = "DailyLianjinTimes";
  static constexpr const char* FirstTrainHero10 = "FirstTrainHero10";
  static constexpr const char* DailyArenaBuyTimes = "DailyArenaBuyTimes";
  static constexpr const char* DailyArenaTimes = "DailyArenaTimes";
  static constexpr const char* DailySearchEnemyFreeTimes = "DailySearchEnemyFreeTimes";
  static constexpr const char* DailyTreasureFreeRefreshTimes = "DailyTreasureFreeRefreshTimes";
};

namespace GameData {

struct TimesVO {  // how often something was done, in total and today
  std::string codeName;
  int32_t allTimes = 0, dailyTimes = 0;
};

// Named values of the player's city that the server stores. Points in time are in milliseconds since 1970 in UTC.
class CityPropertyValueData : public Singleton<CityPropertyValueData> {
public:
  OrderedMap<std::string, TimesVO> propertyTimesMap;
  OrderedMap<std::string, int32_t> propertyIntValue;
  OrderedMap<std::string, int64_t> propertyLongValue;
  OrderedMap<std::string, std::string> propertyStringValue;

  Event<std::string> OnUpdate;  // receives the name of the changed value

  void Load(const Json& city);
  void Update(const CityValueMessage& message);  // applies a message that the server sends without a request

  int32_t GetIntValue(const std::string& key) const { return valueOf(propertyIntValue, key); }  // 0 if missing
  int64_t GetLongValue(const std::string& key) const { return valueOf(propertyLongValue, key); }
  std::string GetStringValue(const std::string& key) const { return valueOf(propertyStringValue, key); }
  void SetIntValue(const std::string& key, int32_t value);
  void SetLongValue(const std::string& key, int64_t value);
  void SetStringValue(const std::string& key, std::string value);

  TimesVO& GetTimes(const std::string& key);  // created if missing
  void SetTimesDailyTimes(const std::string& key, int32_t value) { GetTimes(key).dailyTimes = value; }
  void SetTimesAllTimes(const std::string& key, int32_t value) { GetTimes(key).allTimes = value; }

private:
  template <class T>
  static T valueOf(const OrderedMap<std::string, T>& values, const std::string& key) {
    const T* const found = values.find(key);
    return found ? *found : T{};
  }
};

}  // namespace GameData
}  // namespace Ostra
