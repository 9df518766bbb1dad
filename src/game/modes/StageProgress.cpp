#include "modes/StageProgress.h"

#include <algorithm>

#include "core/Session.h"
#include "heroes/BuildingAddress.h"
#include "heroes/MajiaGameData.h"
#include "modes/PveData.h"
#include "net/messages/City.h"
#include "rules/Days.h"
#include "rules/Stages.h"
#include "state/EventData.h"
#include "state/JsonNeeds.h"
#include "state/PlayerData.h"
#include "state/PlayerDataReset.h"
#include "tables/ExcelData.h"
#include "tables/PVE_LEVELTableItem.h"

namespace Ostra {

void StageProgress::read(const Json& city) {
  stars_.clear();
  timesToday_.clear();
  PveData::Instance().InitPveMapData(city);
  if (const Json* const stages = member(city, "stages"))
    for (const auto& stage : stages->as_object()) {
      if (member(stage.value(), "star")) stars_[stage.key()] = needInt(stage.value(), "star");
      if (member(stage.value(), "times")) timesToday_[stage.key()] = needInt(stage.value(), "times");
    }
  floor_ = member(city, "tower") ? needInt(city, "tower") : 0;
  highestFloor_ = member(city, "highestFloor") ? needInt(city, "highestFloor") : 0;
  week_ = rules::weekOf(session().serverNow());
  expedition_ = member(city, "expedition") ? needInt(city, "expedition") : 0;
  const Json* const finds = member(city, "explore");
  readFoundLevels(finds ? *finds : JsonArray());
}

void StageProgress::readFoundLevels(const Json& finds) {
  finds_.clear();
  for (const Json& each : finds.as_array())
    finds_.push_back({needText(each, "uuid"), needText(each, "event"), needInt(each, "times")});
}

// Resets the daily progress, and in a new week the tower. The server sends today's found levels with the answer to the
// next request, so this function sends a request.
void StageProgress::beginDay() {
  timesToday_.clear();
  finds_.clear();
  expedition_ = 0;
  BuildingAddress::townHall().send(C2S_Get_Point_Count{TokenType::Pnt_EP});
  if (const int64_t week = rules::weekOf(session().serverNow()); std::exchange(week_, week) != week) floor_ = 0;
}

const DailyBonusStage* StageProgress::find(std::string_view uuid) const {
  const auto found = std::ranges::find(finds_, uuid, &DailyBonusStage::uuid);
  return found == finds_.end() ? nullptr : &*found;
}

static int32_t countIn(const OrderedMap<std::string, int32_t>& counts, std::string_view stage) {
  const int32_t* const count = counts.find(std::string(stage));
  return count ? *count : 0;
}

int32_t StageProgress::starsOf(std::string_view stage) const {
  return std::max(countIn(stars_, stage), PveData::Instance().starsOf(stage));
}
int32_t StageProgress::timesToday(std::string_view stage) const { return countIn(timesToday_, stage); }

bool StageProgress::wasFloorWon(std::string_view floor) const {
  return rules::floorOf(floor, ExcelData::GetPVE_Challenge_MissionDic()) <= highestFloor_;
}

bool StageProgress::hasPassed(const std::string& stage) const {
  if (ExcelData::GetPVE_LEVELDic().find(stage)) return PveData::Instance().IsLevelOver(stage);
  if (const int32_t floor = rules::floorOf(stage, ExcelData::GetPVE_Challenge_MissionDic()); floor > 0)
    return floor <= floor_;
  return starsOf(stage) > 0 || GameData::MajiaData::MajiaGameData::Instance().PassCityDic.contains(stage) ||
         std::ranges::any_of(GameData::EventData::Instance().EventList, [&](const GameData::QuestMissionVO& affair) {
           return affair.passStage && std::ranges::count(*affair.passStage, stage) > 0;
         });
}

static const PlayerDataReset kProgress({.beginDay = [] { StageProgress::Instance().beginDay(); }});

}  // namespace Ostra
