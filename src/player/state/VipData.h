#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/CoolTimeManager.h"
#include "core/Singletons.h"
#include "values/Json.h"
#include "values/OrderedMap.h"
#include "world/Event.h"

namespace Ostra {

struct vip_levelsTableItem;
struct vipPrivilegeTableItem;

struct GiftType {  // kinds of gifts, for IHotScriptGiftData::HasData
  static constexpr int32_t Normal = 0, FirstCharge = 1, RmbShop = 2, LegionRewards = 3, RmbCharge30 = 4;
};

// The player's VIP level, payments, and purchases with VIP privileges.
class VipData : public Singleton<VipData> {
public:
  int32_t VipLevel() const { return vipLevel_; }
  int32_t VipExp() const { return vipExp_; }
  int32_t Charge() const { return charge_; }  // total payment
  int32_t FirstCharge = 0, DayPay = 0, FreeGem = 0, PayGem = 0, PlayerType = 0;
  int32_t VipBuyOil = 0, VipBuyGold = 0, VipBuyCube = 0;  // purchases at the reduced price today
  std::vector<int32_t> BuyVipGift, BuyVipWeekGift;        // levels whose gifts were bought
  OrderedMap<std::string, std::string> BuyPrice;
  std::vector<const vip_levelsTableItem*> AllVipLevelItemList;

  Event<> OnVIPLevelChange, OnChargeChange, OnBuyVipWeekGiftUpdate;
  Event<float> OnTime;  // seconds until the weekly gifts are reset

  void LoadVipInfoByJson(const Json& vipInfo);  // throws if a required key is missing
  void RefreshVipLevel(int32_t level);
  void RefreshVipExp(int32_t exp) { vipExp_ = exp; }
  void Charge(int32_t charge);
  void SetDayPay(int32_t value) { DayPay = value; }
  void AddVipGift(int32_t level) { BuyVipGift.push_back(level); }
  void AddVipWeekGift(int32_t level);
  int32_t GetMysteryShopRefreshCount() const;
  void Clear();

private:
  void startWeekTimer();
  void showFirstChargeHint() const;

  int32_t vipLevel_ = 0, vipExp_ = 0, charge_ = 0;
  std::shared_ptr<CoolTimeInfo> weekTimer_;
};

struct VipJurisdictionType {
  static constexpr const char* vipBattleAcceleration = "vipBattleAcceleration";
  static constexpr const char* vipWuhunSummonTimes = "vipWuhunSummonTimes";
  static constexpr const char* TrainHeroSmallDailyTimes = "TrainHeroSmallDailyTimes";
  static constexpr const char* VIPSpoilTimeRate = "VIPSpoilTimeRate";
  static constexpr const char* VIPSpoilOpenNumAdd = "VIPSpoilOpenNumAdd";
  static constexpr const char* vipExploreEventTimes = "vipExploreEventTimes";
  static constexpr const char* RandomTaskDoneDayCount = "RandomTaskDoneDayCount";
  static constexpr const char* UnitSpecialityDailyTimes = "UnitSpecialityDailyTimes";
  static constexpr const char* mysteryShopRefreshCount = "mysteryShopRefreshCount";
  static constexpr const char* vipBattleWaitTime = "vipBattleWaitTime";
};

// The values of privileges that the player has bought, from the table Tequan. For VIP privileges see
// VipJurisdictionManager.
struct PrivilegeManager {
  // Returns 0 if the player hasn't bought the privileges, or if the table has no such row.
  static int32_t GetValue(std::string_view id);
};

// The values of VIP privileges. Based on the table vipPrivilege; the script module can override it.
class VipJurisdictionManager : public Singleton<VipJurisdictionManager> {
public:
  // Returns the value at the player's VIP level; 0: the level doesn't have the privilege.
  int32_t GetVipJurisdictionValue(const std::string& type) const;
  bool GetVipJurisdictionValue_bool(const std::string& type) const { return GetVipJurisdictionValue(type) == 1; }
  // `level` 0: the player's own level. Null: the level doesn't have the privilege.
  std::shared_ptr<const vipPrivilegeTableItem> GetipJurisdictionTableItem(const std::string& type, int32_t level) const;
};

}  // namespace Ostra
