#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "values/Event.h"
#include "values/Json.h"

namespace Ostra::GameData {

// One running event: stages that are passed for rewards. Copies share their two lists.
struct QuestMissionVO {
  using Ids = std::shared_ptr<std::vector<std::string>>;
  std::string codeName;
  Ids passStage, rewarded;
  int64_t endTime = 0, startTime = 0;  // milliseconds since 1970 in UTC
};

// For the event that a screen of the script module has opened.
struct EventItemModel {
  std::string CodeName;
  std::vector<std::string> PassStage, Rewarded;
  int64_t EndTime = 0, StartTime = 0;
  int32_t MissionIndex = 0;
};

// The running events. Of two with the same name the first keeps the stages and rewards.
class EventData : public Singleton<EventData> {
public:
  std::vector<QuestMissionVO> EventList;
  int32_t CurIndex = -1;  // what the screens show
  std::shared_ptr<EventItemModel> CurEventItemModel;

  Event<std::string> RefreshState;  // the red dot of an event or a stage is to be looked at anew
  Event<> OnInitEventList, OnCheckNewEvent, OnChenkHasUncollected;
  Event<> RefreshEventList, RefreshEventStageList;  // for the screens among themselves

  void InitEventList(const Json& events);
  const QuestMissionVO* find(std::string_view codeName) const;  // none: it isn't running
  static int32_t MaxEventCount();
  bool IsPassStage() const;    // whether a reward waits
  bool IsHasNewEvent() const;  // one that this device didn't show yet
  void CheckNewEvent(int64_t startTime);
  void CheckHasUncollected(const std::string& id);
  void AddRewarded(const std::string& codeName, const std::string& rewardId);
  void RemoveEvent(const std::string& codeName);
  void RefreshStageList(const std::string& stageId);  // it was won
};

}  // namespace Ostra::GameData
