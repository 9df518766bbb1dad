#pragma once

#include "interpreter/HotFace.h"
#include "world/Clock.h"

namespace Ostra {

class BuildingData;
struct BuildingBuffData;
struct Feat_levelTableItem;

// Times are milliseconds since 1970 in scripts.
template <>
struct Ops<WallTime> : PlainOps {
  static Value toValue(const WallTime& from) {
    return std::chrono::duration_cast<std::chrono::milliseconds>(from.time_since_epoch()).count();
  }
  static void fromValue(const Value& from, WallTime& to) {
    int64_t milliseconds = 0;
    Ops<int64_t>::fromValue(from, milliseconds);
    to = WallTime(std::chrono::milliseconds(milliseconds));
  }
};

// What the module keeps of the player: see HotScriptClassMapping.

class IHotScriptClanData : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<bool> HasMyClan{this, "HasMyClan"};
  HotProperty<bool> IsClanLogin{this, "IsClanLogin"};  // the clan's scene follows instead of the city
  HotMethod<bool()> IsHaveClan{this, "IsHaveClan"};
  HotMethod<void(std::string)> SetMyClanMemInfoName{this, "SetMyClanMemInfoName"};
};

class IHotScriptGiftData : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<bool(int32_t)> HasData{this, "HasData"};  // 1: the gift of the first purchase
};

class IHotScriptHeroDrinkData : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<void(Json, Json)> InitData{this, "InitData"};  // a training ground's "herosDrink", its "drinkFreeTime"
};

class IHotScriptMilestoneData : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<std::string> MilestoneLevel{this, "MilestoneLevel"};  // a whole number
};

class IHotScriptMonthCardModel : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<std::vector<std::string>> ChargeListID{this, "ChargeListID"};
  HotMethod<void()> Check_MonthCardRedHint{this, "Check_MonthCardRedHint"};
  HotMethod<bool(std::string)> IsMonthCardContains{this, "IsMonthCardContains"};
  HotMethod<void(std::string, int64_t)> SetMonthCardExpire{this, "SetMonthCardExpire"};
  HotMethod<void(std::string, bool, int64_t)> AddMonthCard{this, "AddMonthCard"};  // id, reward taken, expiry
  HotMethod<int32_t()> MonthCardLength{this, "MonthCardLength"};
  HotProperty<bool> IsRefresh{this, "IsRefresh"};
};

class IHotScriptNoticeData : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<bool> IsInit{this, "IsInit"};
  HotMethod<void(std::string)> LoadNoticeList{this, "LoadNoticeList"};  // the answer of the notice service
};

class IHotScriptPlayerArmorData : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<void(int64_t)> RemoveArmorModel{this, "RemoveArmorModel"};
  HotMethod<void(int64_t, std::string, int32_t, int32_t, int32_t, int32_t)> AddArmorModel{this, "AddArmorModel"};
};

class IHotScriptPlayerExploreData : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<void(std::string, int32_t)> CheckExploreNewStage{this, "CheckExploreNewStage"};  // a building's new level
};

class IHotScriptPlayerFeatData : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<bool(std::shared_ptr<Feat_levelTableItem>)> IsAllReady{this, "IsAllReady"};  // for the next level
};

class IHotScriptPlayerScepterGemData : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<void(std::string, int32_t)> AddModel{this, "AddModel"};
  HotMethod<void(std::string, int32_t)> RemoveModel{this, "RemoveModel"};
};

class IHotScriptPlayerSpoilData : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<int32_t> Length{this, "Length"};
  HotProperty<int32_t> JitanExtraSlot{this, "JitanExtraSlot"};
  HotMethod<void(std::shared_ptr<BuildingBuffData>)> RefreshTimeByBuff{this, "RefreshTimeByBuff"};
  HotMethod<void(int32_t&)> SetPanelState{this, "SetPanelState"};  // of the bubble above the altar
  HotProperty<bool> IsInit{this, "IsInit"};
  HotMethod<void(int32_t&)> SetSum{this, "SetSum"};  // seconds until the notification
  HotMethod<void(int64_t, std::string, WallTime, bool, std::string)> AddSpoilData{this, "AddSpoilData"};
  HotMethod<void(int64_t, std::string)> RemoveSpoilData{this, "RemoveSpoilData"};
  HotProperty<int32_t> GetCurNormalSlot{this, "GetCurNormalSlot"};
};

class IHotScriptPlayerTitleData : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<bool(std::string)> ContainsKey{this, "ContainsKey"};
  HotMethod<void(std::string, WallTime)> UpdateData{this, "UpdateData"};
  HotMethod<void(std::string, WallTime)> Add{this, "Add"};
};

class IHotScriptPlayerUserData : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<int64_t> UserID{this, "UserID"};
  HotProperty<bool> IsBand{this, "IsBand"};
  HotMethod<void(std::string)> LoadFastRegResponse{this, "LoadFastRegResponse"};
};

class IHotScriptShenqiData : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<std::string> ShenqiID{this, "ShenqiID"};
  HotEvent<> OnUpdate{this, "OnUpdate"};
  HotMethod<void(std::shared_ptr<BuildingData>)> Load{this, "Load"};  // none when the city has no such building
};

class IHotScriptTotalPayRechargeData : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<int32_t> CurRechargeValue{this, "CurRechargeValue"};
  HotProperty<int32_t> CurRechargeValueEvery{this, "CurRechargeValueEvery"};
  HotProperty<int32_t> CurRechargeValueDays{this, "CurRechargeValueDays"};
  HotProperty<int32_t> CurPayValue{this, "CurPayValue"};
  HotMethod<void()> DoAct{this, "DoAct"};
};

class IHotScriptZivozideThreeArmyData : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<int32_t> BattleFailCount{this, "BattleFailCount"};
};

}  // namespace Ostra
