#include "state/VipData.h"

#include "core/EventHelper.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptGiftData.h"
#include "hotscript/proxies/IHotScriptMonthCardModel.h"
#include "state/CityPropertyValueData.h"
#include "state/HintSystemManager.h"
#include "state/JsonNeeds.h"
#include "state/PlayerData.h"
#include "state/PlayerDataReset.h"
#include "tables/ExcelData.h"
#include "tables/TequanTableItem.h"
#include "tables/TimeHelper.h"
#include "tables/vipPrivilegeTableItem.h"
#include "tables/vip_levelsTableItem.h"

namespace Ostra {

namespace {

std::vector<int32_t> wholeNumbers(const Json& list) {
  std::vector<int32_t> numbers;
  for (const Json& number : list.as_array()) numbers.push_back(jsonInteger<int32_t>(number));
  return numbers;
}

}  // namespace

const PlayerDataReset kVip = PlayerDataReset::of<VipData>();

void VipData::Clear() {
  if (weekTimer_) CoolTimeManager::Instance().RemoveCoolTimeEvent(weekTimer_);
  reset(vipLevel_, vipExp_, charge_, weekTimer_, FirstCharge, DayPay, FreeGem, PayGem, PlayerType, VipBuyOil,
      VipBuyGold, VipBuyCube, BuyVipGift, BuyVipWeekGift, BuyPrice);
}

void VipData::LoadVipInfoByJson(const Json& vipInfo) {
  startWeekTimer();
  AllVipLevelItemList.clear();
  for (const vip_levelsTableItem& row : ExcelData::Getvip_levelsDic()) AllVipLevelItemList.push_back(&row);

  const std::pair<const char*, int32_t*> numbers[] = {
      {"vipLevel", &vipLevel_},
      {"vipExp", &vipExp_},
      {"charge", &charge_},
      {"firstCharge", &FirstCharge},
      {"dayPay", &DayPay},
      {"freeGem", &FreeGem},
      {"payGem", &PayGem},
      {"playerType", &PlayerType},
      {"vipBuyOil", &VipBuyOil},
      {"vipBuyGold", &VipBuyGold},
      {"vipBuyCube", &VipBuyCube},
  };
  for (const auto& [key, number] : numbers) *number = needInt(vipInfo, key);
  BuyVipGift = wholeNumbers(needJson(vipInfo, "buyVipGift"));
  BuyVipWeekGift.clear();
  if (const Json* const week = member(vipInfo, "buyVipWeekGift"))
    for (const int32_t level : wholeNumbers(*week)) AddVipWeekGift(level);
  if (const Json* const prices = member(vipInfo, "buyPrice"); prices && !prices->is_null()) {
    BuyPrice.clear();
    for (const auto& price : prices->as_object()) BuyPrice[price.key()] = jsonText(price.value());
  }
  showFirstChargeHint();
}

void VipData::startWeekTimer() {
  auto& timers = CoolTimeManager::Instance();
  if (weekTimer_) timers.RemoveCoolTimeEvent(weekTimer_);
  const int64_t reset =
      GameData::CityPropertyValueData::Instance().GetLongValue(CityPropertyValueType::GIFT_WEEK_VIP_RESET_TIME);
  weekTimer_ = std::make_shared<CoolTimeInfo>();
  weekTimer_->CoolTime = static_cast<float>(std::max<int64_t>(0, toInt(TimeHelper::GetCurrentToTarget(reset))));
  weekTimer_->OnTime = [this](float left) { EventHelper::Do(OnTime, left); };
  timers.AddCoolTimeEvent(weekTimer_);
}

void VipData::showFirstChargeHint() const {
  const auto& months = HotScriptClassMapping::MonthCardModel;
  const auto& gifts = HotScriptClassMapping::GiftData;
  const bool hasPaid = vipExp_ > 0 || (months && months->MonthCardLength() != 0);
  HintSystemManager::Instance().SetFirstChargeRedHint(hasPaid && gifts && gifts->HasData(GiftType::FirstCharge));
}

void VipData::RefreshVipLevel(int32_t level) {
  if (std::exchange(vipLevel_, level) != level) EventHelper::Do(OnVIPLevelChange);
}
void VipData::Charge(int32_t charge) {
  if (std::exchange(charge_, charge) != charge) EventHelper::Do(OnChargeChange);
}
void VipData::AddVipWeekGift(int32_t level) {
  BuyVipWeekGift.push_back(level);
  EventHelper::Do(OnBuyVipWeekGiftUpdate);
}
int32_t VipData::GetMysteryShopRefreshCount() const {
  const vipPrivilegeTableItem* const row =
      ExcelData::GetvipPrivilegeTableItem(VipJurisdictionType::mysteryShopRefreshCount + std::to_string(VipLevel()));
  return row ? row->ModifyValue : 0;
}

int32_t PrivilegeManager::GetValue(std::string_view id) {
  const TequanTableItem* const row = ExcelData::GetTequanDic().find(id);
  return row && GameData::PlayerData::Instance().privilege() > 0 ? toInt(row->Num) : 0;
}

std::shared_ptr<const vipPrivilegeTableItem> VipJurisdictionManager::GetipJurisdictionTableItem(
    const std::string& type, int32_t level) const {
  if (level == 0) level = VipData::Instance().VipLevel();
  if (auto row = HotScriptClassMapping::HotScript_Helper_ConfigDictionaryHelper_GetVipJurisdictionListID(type, level))
    return row;
  return {std::shared_ptr<void>(), ExcelData::GetvipPrivilegeTableItem(type + std::to_string(level))};
}
int32_t VipJurisdictionManager::GetVipJurisdictionValue(const std::string& type) const {
  const auto row = GetipJurisdictionTableItem(type, 0);
  return row ? row->ModifyValue : 0;
}

const MemberTable<PrivilegeManager> kPrivilegeManager = Members<&PrivilegeManager::GetValue>{};

const MemberTable<VipData> kVipData = Members<&VipData::Instance, &VipData::VipLevel, &VipData::VipExp,
    taking<>(&VipData::Charge), &VipData::FirstCharge, &VipData::DayPay, &VipData::FreeGem, &VipData::PayGem,
    &VipData::PlayerType, &VipData::VipBuyOil, &VipData::VipBuyGold, &VipData::VipBuyCube, &VipData::BuyVipGift,
    &VipData::BuyVipWeekGift, &VipData::BuyPrice, &VipData::AllVipLevelItemList, &VipData::OnVIPLevelChange,
    &VipData::OnChargeChange, &VipData::OnBuyVipWeekGiftUpdate, &VipData::OnTime, &VipData::LoadVipInfoByJson,
    &VipData::RefreshVipLevel, &VipData::RefreshVipExp, taking<int32_t>(&VipData::Charge), &VipData::SetDayPay,
    &VipData::AddVipGift, &VipData::AddVipWeekGift, &VipData::GetMysteryShopRefreshCount>{};

const MemberTable<VipJurisdictionManager> kVipJurisdictionManager =
    Members<&VipJurisdictionManager::Instance, &VipJurisdictionManager::GetVipJurisdictionValue,
        &VipJurisdictionManager::GetVipJurisdictionValue_bool, &VipJurisdictionManager::GetipJurisdictionTableItem>{};

const MemberTable<GiftType> kGiftType = Members<&GiftType::Normal, &GiftType::FirstCharge, &GiftType::RmbShop,
    &GiftType::LegionRewards, &GiftType::RmbCharge30>{};

const MemberTable<VipJurisdictionType> kVipJurisdictionType =
    Members<&VipJurisdictionType::vipBattleAcceleration, &VipJurisdictionType::vipWuhunSummonTimes,
        &VipJurisdictionType::TrainHeroSmallDailyTimes, &VipJurisdictionType::VIPSpoilTimeRate,
        &VipJurisdictionType::VIPSpoilOpenNumAdd, &VipJurisdictionType::vipExploreEventTimes,
        &VipJurisdictionType::RandomTaskDoneDayCount, &VipJurisdictionType::UnitSpecialityDailyTimes,
        &VipJurisdictionType::mysteryShopRefreshCount, &VipJurisdictionType::vipBattleWaitTime>{};

}  // namespace Ostra
