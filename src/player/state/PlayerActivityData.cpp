#include "state/PlayerActivityData.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "core/StableSort.h"
#include "state/CityPropertyValueData.h"
#include "state/ReqsData.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "tables/QualityTableItem.h"
#include "tables/TimeHelper.h"

namespace Ostra {

using GameData::CityPropertyValueData, GameData::ClientActivityTreasuryData, GameData::ClientActivityTreasuryDefData;

namespace {

int32_t whole(const Json& json, const char* key) { return jsonInteger<int32_t>(json.at(key)); }
int64_t moment(const Json& json, const char* key) { return jsonInteger<int64_t>(json.at(key)); }
std::string text(const Json& json, const char* key) { return jsonText(json.at(key)); }

}  // namespace

// ---- What activities offer ----

ClientActivityRewardData::ClientActivityRewardData(const Json& json) {
  for (const Json& entry : json.at("storage").as_array())
    Rewards.push_back(QDNWDef::DefInstance::createDefReq(text(entry, "type"), whole(entry, "num"), text(entry, "store")));
}

ClientActivityContentData::ClientActivityContentData(const Json& json)
    : Codename(text(json, "codeName")), Num(whole(json, "num")), Reward(json.at("reward")) {}

std::vector<ClientActivityContentData> ClientActivityContentData::readAll(const Json& contents) {
  std::vector<ClientActivityContentData> all;
  for (const Json& content : contents.as_array()) all.emplace_back(content);
  stableSort(all, [](const auto& a, const auto& b) { return a.Num < b.Num; });
  return all;
}

ClientActivityMonthSignData::ClientActivityMonthSignData(const Json& json)
    : Vip(whole(json, "vip")),
      VipMultiple(whole(json, "vipMultiple")),
      Rewards(QDNWDef::DefInstance::createDefReqs(json.at("reqs"))) {}

ClientActivityData::ClientActivityData(const Json& json)
    : ActivityId(whole(json, "activityId")),
      Type(text(json, "codename")),
      NoticeInfo(text(json, "noticeInfo")),
      RepairCount(whole(json, "repairCount")),
      RepairCostType(text(json, "repairCostType")),
      RepairCostBaseNum(whole(json, "repairCostBaseNum")),
      RepairCostUpdateNum(whole(json, "repairCostUpdateNum")),
      Def(ClientActivityContentData::readAll(json.at("contents"))) {
  for (const auto& day : json.at("days").as_object()) Days.emplace_back(day.key(), day.value());
  stableSort(Days, [](const auto& a, const auto& b) {
    return jsonInteger<int32_t>(Json(a.first)) < jsonInteger<int32_t>(Json(b.first));
  });
}

int32_t ClientActivityData::ReceiveNeedValue(std::string_view codename) const {
  const auto found = std::ranges::find(Def, codename, &ClientActivityContentData::Codename);
  return found == Def.end() ? 0 : found->Num;
}

namespace GameData {

TreasuryLog::TreasuryLog(const Json& json)
    : userName(text(json, "userName")), itemName(text(json, "itemName")), itemNum(whole(json, "itemNum")) {}

ClientActivityTreasuryDefData::ClientActivityTreasuryDefData(const Json& json)
    : Cost1(whole(json, "cost1")),
      Cost10(whole(json, "cost10")),
      NodeTimes(whole(json, "nodeTimes")),
      TreasurePool(QDNWDef::DefInstance::createDefReqs(json.at("displays"))),
      Contents(ClientActivityContentData::readAll(json.at("contents"))) {
  for (const Json& log : json.at("logs").as_array()) logList.emplace_back(log);
}

std::string ClientActivityTreasuryDefData::LogTxt() const {
  std::string lines;
  for (const TreasuryLog& log : logList) {
    const ReqBaseData item(log.itemName);
    const auto quality = ExcelData::GetQualityTableItem(std::to_string(item.Quality));
    const std::string drawn = fmt::format("<color={}>{}x{}</color>", quality ? quality->Hexadecimal_color.str() : "",
        LanguageManager::GetLanguageText(item.NameID), log.itemNum);
    lines += "\n\n" + LanguageManager::GetLanguageText("Dialog_TreasureHouseScript_02", {log.userName, drawn});
  }
  return lines;
}

ClientActivityTreasuryData::ClientActivityTreasuryData(const Json& json)
    : id(whole(json, "id")),
      beginTime(moment(json, "beginTime")),
      endTime(moment(json, "endTime")),
      displayBeginTime(moment(json, "displayBeginTime")),
      displayEndTime(moment(json, "displayEndTime")),
      codename(text(json, "codename")),
      value(whole(json, "value")),
      coolTime_(std::make_shared<CoolTimeInfo>()) {
  for (const Json& reward : json.at("rewards").as_array()) rewards.push_back(jsonText(reward));
  coolTime_->CoolTime = std::max(0.0f, static_cast<float>(TimeHelper::GetCurrentToTarget(endTime)));
  coolTime_->OnTime = [this](float left) { EventHelper::Do(OnTimer, left); };
  CoolTimeManager::Instance().AddCoolTimeEvent(coolTime_);
}
ClientActivityTreasuryData::~ClientActivityTreasuryData() {
  coolTime_->OnTime = nullptr;
  if (World::current().playing()) CoolTimeManager::Instance().RemoveCoolTimeEvent(coolTime_);
}

}  // namespace GameData

// ---- What runs now ----

void PlayerActivityData::Init(const Json& answer) {
  EventHelper::Do([&] { read(answer); });
  EventHelper::Do(UpdateTreasureData);
  EventHelper::Do(RefreshButton);
}

void PlayerActivityData::read(const Json& answer) {
  const auto add = [](auto& houses, const std::string& id, const auto& house) {
    if (!houses.insert(id, house)) throw Error("Two activities have the id {}", id);
  };
  TreasureHouseDefData.clear();
  TreasureHouseData.clear();
  for (const Json& definition : answer.at("clientActivityDefs").as_array())
    if (text(definition, "codename") == ActivityType::Treasury)
      add(TreasureHouseDefData, text(definition, "activityId"),
          std::make_shared<ClientActivityTreasuryDefData>(definition));

  auto& redHints = PlayerActivityRedHitData::Instance();
  for (const Json& activity : answer.at("city").at("activitys").as_array()) {
    const std::string codename = text(activity, "codename");
    if (codename == ActivityType::Treasury)
      add(TreasureHouseData, text(activity, "id"), std::make_shared<ClientActivityTreasuryData>(activity));
    redHints.SetActivityTypeValue(codename, whole(activity, "id"));
    redHints.SetLookValue(codename, redHints.GetIsLook(codename) ? 1 : 0);
  }
}

namespace {

std::string lookKey(const std::string& codename) { return codename + "0"; }

}  // namespace

int32_t PlayerActivityRedHitData::GetValue(const std::string& key) const {
  const int32_t* const value = data().IdDic.find(key);
  return value ? *value : -1;
}
bool PlayerActivityRedHitData::GetIsLook(const std::string& codename) const {
  return data().IdDic.contains(lookKey(codename)) && GetValue(lookKey(codename)) != 0;
}
bool PlayerActivityRedHitData::GetChangeDicValue(const std::string& codename) const {
  const bool* const hasNews = data().IsChangeDic.find(codename);
  return hasNews && *hasNews;
}

void PlayerActivityRedHitData::SetActivityTypeValue(const std::string& codename, int32_t id) {
  const bool isKnown = data().IdDic.contains(codename) && GetValue(codename) >= id;
  const bool hasNews = !isKnown || !GetIsLook(codename);
  held()->IdDic[codename] = id;
  held()->IsChangeDic[codename] = hasNews;
  Save();
  EventHelper::Do(RefreshState, codename, hasNews);
}

void PlayerActivityRedHitData::SetLookValue(const std::string& codename, int32_t value) {
  held()->IdDic[lookKey(codename)] = value;
  Save();
  EventHelper::Do(RefreshState, codename, value != 1);
}

void ActivityModel::LoadActivityDataFromJson(const Json& city) {
  for (const Json& achievement : city.at("achievement2s").as_array()) {
    if (text(achievement, "codename") != ActivityType_OnLine) continue;
    AllGetOnLineGiftKey.clear();
    for (const Json& gift : achievement.at("vector").as_array()) AllGetOnLineGiftKey.push_back(whole(gift, "level"));
    OnLineNumber = static_cast<int32_t>(AllGetOnLineGiftKey.size());
  }
}
void ActivityModel::AddOnLineGift(int32_t level) {
  AllGetOnLineGiftKey.push_back(level);
  EventHelper::Do(OnActivityReward);
}
bool ActivityModel::GetOnLineGiftGetSate(int32_t level) const {
  return std::ranges::find(AllGetOnLineGiftKey, level) != AllGetOnLineGiftKey.end();
}

int32_t ActivityModel::IsSignDay() const {
  return CityPropertyValueData::Instance().GetTimes(CityPropertyValueType::Sign_Info).dailyTimes;
}
void ActivityModel::IsSignDay(int32_t value) {
  CityPropertyValueData::Instance().SetTimesDailyTimes(CityPropertyValueType::Sign_Info, value);
}
int32_t ActivityModel::SignInDay() const {
  return CityPropertyValueData::Instance().GetTimes(CityPropertyValueType::Sign_Info).allTimes;
}
void ActivityModel::SignInDay(int32_t value) {
  CityPropertyValueData::Instance().SetTimesAllTimes(CityPropertyValueType::Sign_Info, value);
}

}  // namespace Ostra
