#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/CoolTimeManager.h"
#include "core/Singletons.h"
#include "state/DefInstance.h"
#include "state/LocalGameData.h"
#include "values/Json.h"
#include "values/OrderedMap.h"
#include "world/Event.h"

namespace Ostra {

struct ActivityType {
  static constexpr const char* FirstCharge = "FirstCharge";
  static constexpr const char* VipPrivilege = "VipPrivilege";
  static constexpr const char* Pay = "Pay";
  static constexpr const char* Cost = "Cost";
  static constexpr const char* DayPay = "DayPay";
  static constexpr const char* PayCount = "PayCount";
  static constexpr const char* Hero = "Hero";
  static constexpr const char* TrainHero = "TrainHero";
  static constexpr const char* TrainHeroBox = "TrainHeroBox";
  static constexpr const char* Login = "Login";
  static constexpr const char* MonthSign = "MonthSign";
  static constexpr const char* MightRank = "MightRank";
  static constexpr const char* LadderRank = "LadderRank";
  static constexpr const char* HonorRank = "HonorRank";
  static constexpr const char* LevelRank = "LevelRank";
  static constexpr const char* CostRank = "CostRank";
  static constexpr const char* AddRank = "AddRank";
  static constexpr const char* BattleStarRank = "BattleStarRank";
  static constexpr const char* TrainUnitRank = "TrainUnitRank";
  static constexpr const char* Shop = "Shop";
  static constexpr const char* Task = "Task";
  static constexpr const char* Treasury = "Treasury";
  static constexpr const char* Ssr_hero = "ssr_hero";
  static constexpr const char* Time_shop = "time_shop";
  static constexpr const char* PayGift = "PayGift";
  static constexpr const char* Treasure = "Treasure";
};

// --- The definition of an activity, from the server.

struct ClientActivityRewardData {
  ClientActivityRewardData() = default;
  explicit ClientActivityRewardData(const Json& json);
  std::vector<QDNWDef::DefReq> Rewards;
};

struct ClientActivityContentData {
  ClientActivityContentData() = default;
  explicit ClientActivityContentData(const Json& json);
  std::string Codename;
  int32_t Num = 0;  // the progress that the player needs for the reward
  ClientActivityRewardData Reward;

  static std::vector<ClientActivityContentData> readAll(const Json& contents);  // sorted by `Num`
};

struct ClientActivityMonthSignData {
  ClientActivityMonthSignData() = default;
  explicit ClientActivityMonthSignData(const Json& json);
  int32_t Vip = 0, VipMultiple = 0;  // from the level `Vip` on, rewards are multiplied by `VipMultiple`
  std::vector<QDNWDef::DefReq> Rewards;
};

struct ClientActivityData {
  explicit ClientActivityData(const Json& json);
  int32_t ActivityId;
  std::string Type, NoticeInfo;
  int32_t RepairCount;
  std::string RepairCostType;
  int32_t RepairCostBaseNum, RepairCostUpdateNum;
  std::vector<ClientActivityContentData> Def;
  std::vector<std::pair<std::string, ClientActivityMonthSignData>> Days;  // sorted by day

  // Returns the progress that the player needs for this goal; 0: unknown goal.
  int32_t ReceiveNeedValue(std::string_view codename) const;
};

namespace GameData {

struct TreasuryLog {
  TreasuryLog() = default;
  explicit TreasuryLog(const Json& json);
  std::string userName, itemName;
  int32_t itemNum = 0;
};

// A treasure house, in which the player pays for random items. `Cost1` is the price of one item, `Cost10` the price of
// ten.
struct ClientActivityTreasuryDefData {
  explicit ClientActivityTreasuryDefData(const Json& json);
  int32_t Cost1, Cost10, NodeTimes;
  std::vector<TreasuryLog> logList;
  std::vector<QDNWDef::DefReq> TreasurePool;
  std::vector<ClientActivityContentData> Contents;

  void PushLogs(TreasuryLog log) { logList.push_back(std::move(log)); }
  std::string LogTxt() const;
};

// The player's progress in a treasure house, where the player pays for random items.
class ClientActivityTreasuryData {
public:
  explicit ClientActivityTreasuryData(const Json& json);
  ~ClientActivityTreasuryData();
  ClientActivityTreasuryData(const ClientActivityTreasuryData&) = delete;

  int32_t id;
  int64_t beginTime, endTime, displayBeginTime, displayEndTime;  // in milliseconds since 1970 in UTC
  std::string codename;
  int32_t value;
  std::vector<std::string> rewards;
  Event<float> OnTimer;  // receives the seconds until the treasure house closes

private:
  std::shared_ptr<CoolTimeInfo> coolTime_;
};

}  // namespace GameData

// --- Running activities.

// The player's progress in an activity with goals.
struct ActivityProgress {
  explicit ActivityProgress(const Json& json);
  int32_t id;
  std::string codename;
  int64_t beginTime, endTime, displayBeginTime, displayEndTime;  // an `endTime` of 0 means that the activity never ends
  int32_t value;                                                 // the player's progress
  std::vector<std::string> rewards;                              // goals whose rewards were collected
};

class PlayerActivityData : public Singleton<PlayerActivityData> {
public:
  PlayerActivityData();
  std::vector<std::pair<ActivityProgress, ClientActivityData>> Running;
  std::vector<std::string> Charged;  // products that the player has bought at least once; ids of rows in the table pay

  // Treasure houses by id.
  OrderedMap<std::string, std::shared_ptr<GameData::ClientActivityTreasuryDefData>> TreasureHouseDefData;
  OrderedMap<std::string, std::shared_ptr<GameData::ClientActivityTreasuryData>> TreasureHouseData;
  Event<> UpdateTreasureData, UpdateUI, RefreshButton, UpdateRedHint;
  static constexpr int32_t RECEIVE_ERROR_3 = -3, RECEIVE_ERROR_5 = -5, RECEIVE_ERROR_6 = -6;

  void Init(const Json& answer);  // from the reply to a login or return home; logs errors in the reply

private:
  void read(const Json& answer);
  void readRunning(const Json& activities, const Json& update);
  void handleUpdate(const Json& update);
};

// The activities that are new for the current user, stored on this device. An activity is new until the user has opened
// it. No screen uses this class: RedHint.lua decides about the red dots of activities.
class PlayerActivityRedHitData : public GameData::LocalGameData<LocalData::SubLocalData::PlayerActivityRedHitItem,
                                     LocalData::LocalDataType::PlayerActivityRedHit>,
                                 public Singleton<PlayerActivityRedHitData> {
public:
  Event<std::string, bool> RefreshState;  // receives the activity, and whether it is new

  void SetActivityTypeValue(const std::string& codename, int32_t id);
  bool GetIsLook(const std::string& codename) const;
  void SetLookValue(const std::string& codename, int32_t value);  // 1: the user has opened the activity
  bool GetChangeDicValue(const std::string& codename) const;
  int32_t GetValue(const std::string& key) const;  // -1 if missing
};

// Rewards for online time, and the daily sign-in.
class ActivityModel : public Singleton<ActivityModel> {
public:
  static constexpr const char* ActivityType_OnLine = "USER_ONLINE_TIME";
  int32_t OnLineNumber = 0;  // size of AllGetOnLineGiftKey when it was loaded; AddOnLineGift doesn't change it
  // The levels of the rewards for online time that the player has collected.
  std::vector<int32_t> AllGetOnLineGiftKey;
  Event<> OnActivityReward;

  void LoadActivityDataFromJson(const Json& city);
  void AddOnLineGift(int32_t level);
  bool GetOnLineGiftGetSate(int32_t level) const;

  int32_t IsSignDay() const;  // 1: the player has signed in today, 0: not yet
  void IsSignDay(int32_t value);
  int32_t SignInDay() const;  // number of sign-ins
  void SignInDay(int32_t value);
};

class ActivityMessageHandle : public Singleton<ActivityMessageHandle> {
public:
  ActivityMessageHandle();
  Event<Json> UpdateActivity;  // raised for each C2S_Activity_Update of the server, but not at a login
};

class NewServerActivityData : public Singleton<NewServerActivityData> {
public:
  int64_t EndTime = 0;  // end of the activities on a new server, in milliseconds since 1970 in UTC
};

// --- Data for screens.

enum class ActivityItemState : int32_t { Can, CanNot, Already };

struct ActivityItemInfo {  // a goal of an activity, for display in a list
  std::string ListID;
  int32_t Index = 0, GoalNum = 0, CurNum = 0;
  ActivityItemState CurState = {};
  std::string TitleStr;
  std::vector<QDNWDef::DefReq> AwardList;
  std::string UnConfirmStr, ConfirmStr, AlConfirmStr;
};

struct BaseACTData {  // an activity, for display in a list
  int32_t ID = 0;
  std::string IconURL;
  Callback<const BaseACTData&> OnClickFacade;
  int64_t beginTime = 0, endTime = 0, displayBeginTime = 0, displayEndTime = 0;
  std::string info;  // ids of texts, joined with "#"
  std::string CodeName;
};

}  // namespace Ostra
