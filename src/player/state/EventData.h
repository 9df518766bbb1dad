#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "values/Json.h"
#include "world/Event.h"

namespace Ostra::GameData {

// A running event of the town hall's military affairs, which is a series of stages with rewards. Copies share the lists
// `passStage` and `rewarded`.
struct QuestMissionVO {
  using Ids = std::shared_ptr<std::vector<std::string>>;
  std::string codeName;
  Ids passStage, rewarded;
  int64_t endTime = 0, startTime = 0;  // in milliseconds since 1970 in UTC
};

// The event whose screen is open. Only scripts can set it.
struct EventItemModel {
  std::string CodeName;
  std::vector<std::string> PassStage, Rewarded;
  int64_t EndTime = 0, StartTime = 0;
  int32_t MissionIndex = 0;
};

// The running events of the town hall's military affairs. If two events have the same name, only the first one gets
// stages and rewards.
class EventData : public Singleton<EventData> {
public:
  std::vector<QuestMissionVO> EventList;
  int32_t CurIndex = -1;  // index of the event whose stage the player begins; -1: none
  std::shared_ptr<EventItemModel> CurEventItemModel;

  Event<std::string> RefreshState;  // the red dot of an event or a stage must be updated; receives its id
  Event<> OnInitEventList, OnCheckNewEvent, OnChenkHasUncollected;
  Event<> RefreshEventList, RefreshEventStageList;  // nothing in the client uses these; they are offered to scripts

  void InitEventList(const Json& events);
  const QuestMissionVO* find(std::string_view codeName) const;  // null: the event isn't running
  static int32_t MaxEventCount();
  bool IsPassStage() const;    // whether a reward can be collected
  bool IsHasNewEvent() const;  // whether there is an event that this device hasn't shown yet
  void CheckNewEvent(int64_t startTime);
  void CheckHasUncollected(const std::string& id);
  void AddRewarded(const std::string& codeName, const std::string& rewardId);
  void RemoveEvent(const std::string& codeName);
  void RefreshStageList(const std::string& stageId);  // call it after a stage was won
};

}  // namespace Ostra::GameData
