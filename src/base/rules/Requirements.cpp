#include "rules/Requirements.h"

#include <algorithm>

#include "tables/Function_unlockTableItem.h"
#include "tables/PVE_Challenge_MissionTableItem.h"
#include "tables/PVE_LEVELTableItem.h"
#include "tables/PlunderStageTableItem.h"
#include "tables/QuestStageTableItem.h"
#include "tables/StageEventTableItem.h"
#include "tables/StageTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/decoratesTableItem.h"
#include "tables/obstaclesTableItem.h"
#include "tables/townhall_levelsTableItem.h"

namespace Ostra::rules {

RequiredPlayerProgress conditionsOf(const buildingsTableItem& row) {
  return {row.TownHallLevel, row.CityLevel, row.FeatLevel, row.UnlockLevelID};
}
RequiredPlayerProgress conditionsOf(const decoratesTableItem& row) { return {.hall = row.TownHallLevel}; }
RequiredPlayerProgress conditionsOf(const obstaclesTableItem& row) {
  return {.hall = row.ClearTownHallLevel, .feats = row.ClearFeatLevel};
}
RequiredPlayerProgress conditionsOf(const StageTableItem& row) {
  return {.level = row.CityLevel, .stage = row.PreStage};
}
RequiredPlayerProgress conditionsOf(const StageEventTableItem& row) {
  return {.level = row.CityLevel, .stage = row.PreStage};
}
RequiredPlayerProgress conditionsOf(const QuestStageTableItem& row) { return {.stage = row.PreStage}; }
RequiredPlayerProgress conditionsOf(const PVE_Challenge_MissionTableItem& row) { return {.stage = row.PreStage}; }
RequiredPlayerProgress conditionsOf(const PVE_LEVELTableItem& row) {
  return {.level = row.Lowestlevel, .stage = row.pre_level};
}
RequiredPlayerProgress conditionsOf(const PlunderStageTableItem& row) { return {.hall = row.TownhallLevel}; }

// A required level of -1 means that there is no condition. Every player has reached it.
RequiredPlayerProgress conditionsOf(const Function_unlockTableItem& row) {
  constexpr std::string_view kNone = "-1";
  return {.level = row.City_level,
      .feats = row.Feat_level,
      .building = row.Building == kNone ? std::string_view() : row.Building.view(),
      .buildingLevel = row.Building_level,
      .milestone = row.Milestone,
      .needsClan = row.IsJoinClan};
}

std::string_view functionOf(const obstaclesTableItem& row) {
  constexpr int32_t kBox = 0;
  return row.Type == kBox ? "Button_Relic" : "";
}

MissingRequirements missingRequirements(const RequiredPlayerProgress& asked, const PlayerProgress& progress) {
  const auto lacksBuilding = [&] {
    const int32_t level = progress.buildingLevel ? progress.buildingLevel(asked.building) : -1;
    return level < std::max(asked.buildingLevel, 0);
  };
  return {.hall = progress.hall < asked.hall,
      .level = progress.level < asked.level,
      .feats = progress.feats < asked.feats,
      .stage = !asked.stage.empty() && progress.hasPassed && !progress.hasPassed(asked.stage),
      .building = !asked.building.empty() && lacksBuilding(),
      .milestone = asked.milestone > 0 && (!progress.milestone || progress.milestone() < asked.milestone),
      .clan = asked.needsClan && !(progress.hasClan && progress.hasClan())};
}

int32_t mostBuildings(const townhall_levelsTableItem* hall, std::string_view numType) {
  const Value most = hall && !numType.empty() ? hall->GetValue(numType) : Value();
  return most.is<int32_t>() ? most.as<int32_t>() : 0;
}

}  // namespace Ostra::rules
