#include "state/PlayerActivityData.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "core/StableSort.h"
#include "net/Messages.h"
#include "state/CityPropertyValueData.h"
#include "state/JsonNeeds.h"
#include "state/PlayerData.h"
#include "state/PlayerDataReset.h"
#include "state/ReqsData.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "tables/QualityTableItem.h"
#include "tables/TimeHelper.h"

namespace Ostra {

using GameData::CityPropertyValueData, GameData::ClientActivityTreasuryData, GameData::ClientActivityTreasuryDefData;

// --- Definitions of activities.

ClientActivityRewardData::ClientActivityRewardData(const Json& json) {
  for (const Json& entry : needList(json, "storage"))
    Rewards.push_back(
        QDNWDef::DefInstance::createDefReq(needText(entry, "type"), needInt(entry, "num"), needText(entry, "store")));
}

ClientActivityContentData::ClientActivityContentData(const Json& json)
    : Codename(needText(json, "codeName")), Num(needInt(json, "num")), Reward(needJson(json, "reward")) {}

std::vector<ClientActivityContentData> ClientActivityContentData::readAll(const Json& contents) {
  std::vector<ClientActivityContentData> all;
  for (const Json& content : contents.as_array()) all.emplace_back(content);
  stableSort(all, [](const auto& a, const auto& b) { return a.Num < b.Num; });
  return all;
}

ClientActivityMonthSignData::ClientActivityMonthSignData(const Json& json)
    : Vip(needInt(json, "vip")),
      VipMultiple(needInt(json, "vipMultiple")),
      Rewards(QDNWDef::DefInstance::createDefReqs(needJson(json, "reqs"))) {}

ClientActivityData::ClientActivityData(const Json& json)
    : ActivityId(needInt(json, "activityId")),
      Type(needText(json, "codename")),
      NoticeInfo(needText(json, "noticeInfo")),
      RepairCount(needInt(json, "repairCount")),
      RepairCostType(needText(json, "repairCostType")),
      RepairCostBaseNum(needInt(json, "repairCostBaseNum")),
      RepairCostUpdateNum(needInt(json, "repairCostUpdateNum")),
      Def(ClientActivityContentData::readAll(needJson(json, "contents"))) {
  for (const auto& day : needJson(json, "days").as_object()) Days.emplace_back(day.key(), day.value());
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
    : userName(needText(json, "userName")), itemName(needText(json, "itemName")), itemNum(needInt(json, "itemNum")) {}

ClientActivityTreasuryDefData::ClientActivityTreasuryDefData(const Json& json)
    : Cost1(needInt(json, "cost1")),
      Cost10(needInt(json, "cost10")),
      NodeTimes(needInt(json, "nodeTimes")),
      TreasurePool(QDNWDef::DefInstance::createDefReqs(needJson(json, "displays"))),
      Contents(ClientActivityContentData::readAll(needJson(json, "contents"))) {
  for (const Json& log : needList(json, "logs")) logList.emplace_back(log);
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
    : id(needInt(json, "id")),
      beginTime(needLong(json, "beginTime")),
      endTime(needLong(json, "endTime")),
      displayBeginTime(needLong(json, "displayBeginTime")),
      displayEndTime(needLong(json, "displayEndTime")),
      codename(needText(json, "codename")),
      value(needInt(json, "value")),
      coolTime_(std::make_shared<CoolTimeInfo>()) {
  for (const Json& reward : needList(json, "rewards")) rewards.push_back(jsonText(reward));
  coolTime_->CoolTime = std::max(0.0f, static_cast<float>(TimeHelper::GetCurrentToTarget(endTime)));
  coolTime_->OnTime = [this](float left) { EventHelper::Do(OnTimer, left); };
  CoolTimeManager::Instance().AddCoolTimeEvent(coolTime_);
}
ClientActivityTreasuryData::~ClientActivityTreasuryData() {
  coolTime_->OnTime = nullptr;
  if (World::current().playing()) CoolTimeManager::Instance().RemoveCoolTimeEvent(coolTime_);
}

}  // namespace GameData

// --- Running activities.

PlayerActivityData::PlayerActivityData() {
  ActivityMessageHandle::Instance().UpdateActivity += [this](const Json& update) { handleUpdate(update); };
}

ActivityProgress::ActivityProgress(const Json& json)
    : id(needInt(json, "id")),
      codename(needText(json, "codename")),
      beginTime(needLong(json, "beginTime")),
      endTime(needLong(json, "endTime")),
      displayBeginTime(needLong(json, "displayBeginTime")),
      displayEndTime(needLong(json, "displayEndTime")),
      value(needInt(json, "value")) {
  for (const Json& goal : needList(json, "rewards")) rewards.push_back(jsonText(goal));
}

void PlayerActivityData::handleUpdate(const Json& update) {
  readRunning(needJson(update, "activitys"), update);
  GameData::PlayerData::Instance().SetPrivilege(needInt(update, "privilege"));
  EventHelper::Do(UpdateUI);
  EventHelper::Do(UpdateRedHint);
}

void PlayerActivityData::readRunning(const Json& activities, const Json& update) {
  Running.clear();
  for (const Json& activity : activities.as_array())
    for (const Json& definition : needList(update, "clientActivityDefs"))
      if (const std::string name = needText(activity, "codename");
          name != ActivityType::Treasury && name == needText(definition, "codename"))
        Running.emplace_back(ActivityProgress(activity), ClientActivityData(definition));
  const Json* const charged = member(update, "charged");
  if (!charged) return;
  Charged.clear();
  for (const Json& row : charged->as_array()) Charged.push_back(jsonText(row));
}

void PlayerActivityData::Init(const Json& answer) {
  EventHelper::Do([&] { read(answer); });
  EventHelper::Do([&] { readRunning(needJson(needJson(answer, "city"), "activitys"), answer); });
  EventHelper::Do(UpdateTreasureData);
  EventHelper::Do(RefreshButton);
}

void PlayerActivityData::read(const Json& answer) {
  const auto add = [](auto& houses, const std::string& id, const auto& house) {
    if (!houses.insert(id, house)) throw Error("Two activities have the id {}", id);
  };
  TreasureHouseDefData.clear();
  TreasureHouseData.clear();
  for (const Json& definition : needList(answer, "clientActivityDefs"))
    if (needText(definition, "codename") == ActivityType::Treasury)
      add(TreasureHouseDefData, needText(definition, "activityId"),
          std::make_shared<ClientActivityTreasuryDefData>(definition));

  auto& redHints = PlayerActivityRedHitData::Instance();
  for (const Json& activity : needList(needJson(answer, "city"), "activitys")) {
    const std::string codename = needText(activity, "codename");
    if (codename == ActivityType::Treasury)
      add(TreasureHouseData, needText(activity, "id"), std::make_shared<ClientActivityTreasuryData>(activity));
    redHints.SetActivityTypeValue(codename, needInt(activity, "id"));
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
  loadedData()->IdDic[codename] = id;
  loadedData()->IsChangeDic[codename] = hasNews;
  Save();
  EventHelper::Do(RefreshState, codename, hasNews);
}

void PlayerActivityRedHitData::SetLookValue(const std::string& codename, int32_t value) {
  loadedData()->IdDic[lookKey(codename)] = value;
  Save();
  EventHelper::Do(RefreshState, codename, value != 1);
}

const PlayerDataReset kActivities({.clear = [] {
  PlayerActivityData& running = PlayerActivityData::Instance();
  ActivityModel& gifts = ActivityModel::Instance();
  reset(running.Running, running.Charged, running.TreasureHouseDefData, running.TreasureHouseData, gifts.OnLineNumber,
      gifts.AllGetOnLineGiftKey, NewServerActivityData::Instance().EndTime);
}});

void ActivityModel::LoadActivityDataFromJson(const Json& city) {
  for (const Json& achievement : needList(city, "achievement2s")) {
    if (needText(achievement, "codename") != ActivityType_OnLine) continue;
    AllGetOnLineGiftKey.clear();
    for (const Json& gift : needList(achievement, "vector")) AllGetOnLineGiftKey.push_back(needInt(gift, "level"));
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

ActivityMessageHandle::ActivityMessageHandle() {
  onReply<Json>("C2S_Activity_Update",
      Callback<const Json&>([this](const Json& activity) { EventHelper::Do(UpdateActivity, activity); }));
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

const MemberTable<ActivityMessageHandle> kActivityMessageHandle =
    Members<&ActivityMessageHandle::Instance, &ActivityMessageHandle::UpdateActivity>{};
const MemberTable<PlayerActivityRedHitData> kPlayerActivityRedHitData = Members<&PlayerActivityRedHitData::Instance,
    &PlayerActivityRedHitData::RefreshState, &PlayerActivityRedHitData::SetActivityTypeValue,
    &PlayerActivityRedHitData::GetIsLook, &PlayerActivityRedHitData::SetLookValue,
    &PlayerActivityRedHitData::GetChangeDicValue, &PlayerActivityRedHitData::GetValue>{};

const MemberTable<ClientActivityRewardData> kClientActivityRewardData = Members<&ClientActivityRewardData::Rewards>{};

const MemberTable<ClientActivityContentData> kClientActivityContentData = Members<&ClientActivityContentData::Codename,
    &ClientActivityContentData::Num, &ClientActivityContentData::Reward, &ClientActivityContentData::readAll>{};

const MemberTable<ClientActivityMonthSignData> kClientActivityMonthSignData = Members<&ClientActivityMonthSignData::Vip,
    &ClientActivityMonthSignData::VipMultiple, &ClientActivityMonthSignData::Rewards>{};

const MemberTable<ClientActivityData> kClientActivityData = {
    Members<&ClientActivityData::ActivityId, &ClientActivityData::Type, &ClientActivityData::NoticeInfo,
        &ClientActivityData::RepairCount, &ClientActivityData::RepairCostType, &ClientActivityData::RepairCostBaseNum,
        &ClientActivityData::RepairCostUpdateNum, &ClientActivityData::Def, &ClientActivityData::Days,
        &ClientActivityData::ReceiveNeedValue>{},
    {"Of", &made<ClientActivityData, const Json&>},  // from the server's JSON
};

const MemberTable<GameData::TreasuryLog> kTreasuryLog =
    Members<&GameData::TreasuryLog::userName, &GameData::TreasuryLog::itemName, &GameData::TreasuryLog::itemNum>{};

const MemberTable<GameData::ClientActivityTreasuryDefData> kClientActivityTreasuryDefData =
    Members<&GameData::ClientActivityTreasuryDefData::Cost1, &GameData::ClientActivityTreasuryDefData::Cost10,
        &GameData::ClientActivityTreasuryDefData::NodeTimes, &GameData::ClientActivityTreasuryDefData::logList,
        &GameData::ClientActivityTreasuryDefData::TreasurePool, &GameData::ClientActivityTreasuryDefData::Contents,
        &GameData::ClientActivityTreasuryDefData::PushLogs, &GameData::ClientActivityTreasuryDefData::LogTxt>{};

const MemberTable<GameData::ClientActivityTreasuryData> kClientActivityTreasuryData =
    Members<&GameData::ClientActivityTreasuryData::id, &GameData::ClientActivityTreasuryData::beginTime,
        &GameData::ClientActivityTreasuryData::endTime, &GameData::ClientActivityTreasuryData::displayBeginTime,
        &GameData::ClientActivityTreasuryData::displayEndTime, &GameData::ClientActivityTreasuryData::codename,
        &GameData::ClientActivityTreasuryData::value, &GameData::ClientActivityTreasuryData::rewards,
        &GameData::ClientActivityTreasuryData::OnTimer>{};

const MemberTable<PlayerActivityData> kPlayerActivityData =
    Members<&PlayerActivityData::Instance, &PlayerActivityData::Charged, &PlayerActivityData::TreasureHouseDefData,
        &PlayerActivityData::TreasureHouseData, &PlayerActivityData::UpdateTreasureData, &PlayerActivityData::UpdateUI,
        &PlayerActivityData::RefreshButton, &PlayerActivityData::UpdateRedHint, &PlayerActivityData::RECEIVE_ERROR_3,
        &PlayerActivityData::RECEIVE_ERROR_5, &PlayerActivityData::RECEIVE_ERROR_6, &PlayerActivityData::Init>{};

const MemberTable<ActivityModel> kActivityModel = Members<&ActivityModel::Instance, &ActivityModel::ActivityType_OnLine,
    &ActivityModel::OnLineNumber, &ActivityModel::AllGetOnLineGiftKey, &ActivityModel::OnActivityReward,
    &ActivityModel::LoadActivityDataFromJson, &ActivityModel::AddOnLineGift, &ActivityModel::GetOnLineGiftGetSate,
    taking<>(&ActivityModel::IsSignDay), taking<int32_t>(&ActivityModel::IsSignDay),
    taking<>(&ActivityModel::SignInDay), taking<int32_t>(&ActivityModel::SignInDay)>{};

const MemberTable<NewServerActivityData> kNewServerActivityData =
    Members<&NewServerActivityData::Instance, &NewServerActivityData::EndTime>{};

const MemberTable<ActivityType> kActivityType = Members<&ActivityType::FirstCharge, &ActivityType::VipPrivilege,
    &ActivityType::Pay, &ActivityType::Cost, &ActivityType::DayPay, &ActivityType::PayCount, &ActivityType::Hero,
    &ActivityType::TrainHero, &ActivityType::TrainHeroBox, &ActivityType::Login, &ActivityType::MonthSign,
    &ActivityType::MightRank, &ActivityType::LadderRank, &ActivityType::HonorRank, &ActivityType::LevelRank,
    &ActivityType::CostRank, &ActivityType::AddRank, &ActivityType::BattleStarRank, &ActivityType::TrainUnitRank,
    &ActivityType::Shop, &ActivityType::Task, &ActivityType::Treasury, &ActivityType::Ssr_hero,
    &ActivityType::Time_shop, &ActivityType::PayGift, &ActivityType::Treasure>{};

const EnumTable<ActivityItemState> kActivityItemState =
    Members<ActivityItemState::Can, ActivityItemState::CanNot, ActivityItemState::Already>{};

const MemberTable<ActivityItemInfo> kActivityItemInfo =
    Members<&ActivityItemInfo::ListID, &ActivityItemInfo::Index, &ActivityItemInfo::GoalNum, &ActivityItemInfo::CurNum,
        &ActivityItemInfo::CurState, &ActivityItemInfo::TitleStr, &ActivityItemInfo::AwardList,
        &ActivityItemInfo::UnConfirmStr, &ActivityItemInfo::ConfirmStr, &ActivityItemInfo::AlConfirmStr>{};

}  // namespace Ostra
