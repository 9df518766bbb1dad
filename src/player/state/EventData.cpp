#include "state/EventData.h"

#include <algorithm>

#include "app/Preferences.h"
#include "core/EventHelper.h"
#include "net/XqProtocol.h"
#include "state/PlayerDataReset.h"
#include "tables/ExcelData.h"
#include "tables/Globals.h"
#include "tables/QuestStageTableItem.h"

namespace Ostra::GameData {

namespace {

size_t countOf(const QuestMissionVO::Ids& ids) { return ids ? ids->size() : 0; }

// The key under which the device stores that an event was shown.
std::string seenKey(const QuestMissionVO& event) { return std::to_string(event.startTime); }

void append(const QuestMissionVO::Ids& ids, const std::string& id) {
  if (ids) ids->push_back(id);
}

// Returns a list of ids for each event. `ids` selects the list: the stages that the player has won, or the rewards that
// the player has received.
OrderedMap<std::string, std::vector<std::string>> idsByName(
    const EventData& events, QuestMissionVO::Ids QuestMissionVO::* ids) {
  OrderedMap<std::string, std::vector<std::string>> all;
  for (const QuestMissionVO& event : events.EventList)
    if (event.*ids) all.insert(event.codeName, *(event.*ids));
  return all;
}

const PlayerDataReset kEvents({.clear = [] {
  EventData::Instance().EventList.clear();
  EventData::Instance().CurIndex = -1;
  EventData::Instance().CurEventItemModel = nullptr;
}});

}  // namespace

void EventData::InitEventList(const Json& events) {
  XqProtocol::StrictReading reading("the running events");
  std::vector<QuestMissionVO> list;
  TypeConverter<std::vector<QuestMissionVO>>::read(events, list, reading);
  EventList = std::move(list);
  EventHelper::Do(OnInitEventList);
}

int32_t EventData::MaxEventCount() { return Globals::number("QUEST_MAX_NUM"); }

const QuestMissionVO* EventData::find(std::string_view codeName) const {
  const auto found = std::ranges::find(EventList, codeName, &QuestMissionVO::codeName);
  return found == EventList.end() ? nullptr : &*found;
}

bool EventData::IsPassStage() const {
  return std::ranges::any_of(EventList, [&](const QuestMissionVO& event) {
    const QuestMissionVO& first = *find(event.codeName);
    return countOf(first.passStage) > countOf(first.rewarded);
  });
}

bool EventData::IsHasNewEvent() const {
  return std::ranges::any_of(
      EventList, [](const QuestMissionVO& event) { return service<Preferences>().getInt(seenKey(event)) == 0; });
}

void EventData::CheckNewEvent(int64_t startTime) {
  for (const QuestMissionVO& event : EventList)
    if (event.startTime == startTime) service<Preferences>().setInt(seenKey(event), 1);
  EventHelper::Do(OnCheckNewEvent);
}

void EventData::CheckHasUncollected(const std::string& id) { EventHelper::Do(RefreshState, id); }

void EventData::AddRewarded(const std::string& codeName, const std::string& rewardId) {
  if (const QuestMissionVO* const event = find(codeName)) append(event->rewarded, rewardId);
  CheckHasUncollected(codeName);
  EventHelper::Do(OnChenkHasUncollected);
}

void EventData::RemoveEvent(const std::string& codeName) {
  std::erase_if(EventList, [&](const QuestMissionVO& event) { return event.codeName == codeName; });
  EventHelper::Do(OnInitEventList);
}

void EventData::RefreshStageList(const std::string& stageId) {
  const auto stage = ExcelData::GetQuestStageTableItem(stageId);
  if (const QuestMissionVO* const event = stage ? find(stage->QuestMission) : nullptr)
    append(event->passStage, stageId);
  EventHelper::Do(OnChenkHasUncollected);
  EventHelper::Do(RefreshState, stageId);
}

const MemberTable<QuestMissionVO> kQuestMissionVO = Members<&QuestMissionVO::codeName, &QuestMissionVO::passStage,
    &QuestMissionVO::rewarded, &QuestMissionVO::endTime, &QuestMissionVO::startTime>{};

const MemberTable<EventItemModel> kEventItemModel = Members<&EventItemModel::CodeName, &EventItemModel::PassStage,
    &EventItemModel::Rewarded, &EventItemModel::EndTime, &EventItemModel::MissionIndex, &EventItemModel::StartTime>{};

const MemberTable<EventData> kEventData = {
    Members<&EventData::Instance, &EventData::EventList, &EventData::CurIndex, &EventData::CurEventItemModel,
        &EventData::RefreshState, &EventData::OnInitEventList, &EventData::OnCheckNewEvent,
        &EventData::OnChenkHasUncollected, &EventData::RefreshEventList, &EventData::RefreshEventStageList,
        &EventData::InitEventList, &EventData::MaxEventCount, &EventData::IsPassStage, &EventData::IsHasNewEvent,
        &EventData::CheckNewEvent, &EventData::CheckHasUncollected, &EventData::AddRewarded, &EventData::RemoveEvent,
        &EventData::RefreshStageList>{},
    {"PassStageDic", +[](const EventData& events) { return idsByName(events, &QuestMissionVO::passStage); }},
    {"RewardedDic", +[](const EventData& events) { return idsByName(events, &QuestMissionVO::rewarded); }},
};

}  // namespace Ostra::GameData
