#include "Stages.h"

#include <algorithm>

#include "../Handlers.h"
#include "Battles.h"
#include "Tasks.h"
#include "net/messages/Battles.h"
#include "rules/Days.h"
#include "rules/Stages.h"
#include "tables/ExamineTableItem.h"
#include "tables/PVE_Challenge_MissionTableItem.h"
#include "tables/PVE_LEVELTableItem.h"
#include "tables/QuestStageTableItem.h"
#include "tables/StageEventTableItem.h"
#include "tables/StageTableItem.h"

namespace Ostra {

namespace {

template <class Row>
const Row& stageOf(City& city, std::string_view id) {
  if (const Row* const row = city.tables.get<Row>().find(id)) return *row;
  throw Refusal("There is no stage '{}'", id);
}

// Ends the battle and returns the row of its stage.
template <class Row>
const Row& fought(City& city, std::string_view mode, int32_t stars, const Loot& taken = {}) {
  return stageOf<Row>(city, endBattle(city, mode, stars, taken).target);
}

int32_t starsOf(City& city, CityDataField won, std::string_view stage) {
  return number(groupIn(groupIn(city.stored, won), JsonKey(stage)), key::kWonStars);
}

// Stores the most stars that the player has won at the stage. Gives a prize for each star that is new.
template <class PrizeOf>
JsonArray takeStars(City& city, CityDataField won, std::string_view stage, int32_t stars, const PrizeOf& prizeOf) {
  City::Prices prizes;
  for (int32_t star = starsOf(city, won, stage); star < stars; ++star)
    for (const rules::Price& each : city.prices(prizeOf(star))) prizes.push_back(each);
  groupIn(groupIn(city.stored, won), JsonKey(stage))[key::kWonStars] = std::max(stars, starsOf(city, won, stage));
  return city.gainPrize(prizes);
}

// Adds the stage's random drops to the prizes.
template <class Row>
void addDrops(City& city, const Row& row, City::Prices& to) {
  Random chance = city.randomNumbers();
  for (int32_t i = 0; i < row.StageDropCount; ++i)
    if (chance.belowOne() < static_cast<double>(row.GetStageDropRateByIndex(i)))
      to.push_back({row.GetStageDropTypeByIndex(i), row.GetStageDropNameByIndex(i), row.GetStageDropNumByIndex(i)});
}

template <class Row>
void enterStage(City& city, std::string_view mode, const std::string& id) {
  const Row& row = stageOf<Row>(city, id);
  city.require(row);
  beginBattle(city, {mode, id, city.prices(row.CostReq), id, row.DailyTimes});
}

// --- The world map. Each mission has chests that open at a number of stars.

int32_t starsIn(City& city, std::string_view mission) {
  int32_t all = 0;
  for (const StageTableItem& stage : city.tables.get<StageTableItem>())
    if (stage.Mission == mission) all += starsOf(city, field::kStages, stage.ListID);
  return all;
}

void enterWorldMap(City& city, const C2S_PVE_Init& asked) {
  if (!rules::isInCampaign(stageOf<StageTableItem>(city, asked.listID)))
    throw Refusal("The stage '{}' isn't on the world map", asked.listID);
  enterStage<StageTableItem>(city, "stage", asked.listID);
}

JsonObject leaveWorldMap(City& city, const C2S_PVE_Result& asked) {
  const auto& stage = fought<StageTableItem>(city, "stage", asked.star);
  City::Prices won;
  if (asked.star > 0) {
    won = forStars(city.prices("req_win_" + stage.ListID.str()), asked.star);
    addDrops(city, stage, won);
    countBountyAction(city, BountyAction::WinStage);
  }
  const int32_t before = starsIn(city, stage.Mission);
  const JsonArray prizes = takeStars(city, field::kStages, stage.ListID, asked.star,
      [&](int32_t star) { return stage.GetStageStartRewardByIndex(star); });
  City::Prices chests;
  for (const int32_t lock : rules::kChestStars)
    if (before < lock && starsIn(city, stage.Mission) >= lock)
      for (const rules::Price& each : city.prices(fmt::format("req_{}_{}", stage.Mission.view(), lock)))
        chests.push_back(each);
  return {{"Stage", city.gainPrize(won)}, {"MissionReward", prizes}, {"MissionStairReward", city.gain(chests)}};
}

// --- Stages of the table StageEvent.

void enterEventStage(City& city, const C2S_PVE_Event_Init& asked) {
  enterStage<StageEventTableItem>(city, "event", asked.listID);
}

JsonArray leaveEventStage(City& city, const C2S_PVE_Event_Result& asked) {
  const auto& stage = fought<StageEventTableItem>(city, "event", asked.star);
  City::Prices won;
  if (asked.star > 0) addDrops(city, stage, won);
  JsonArray all = city.gainPrize(won);
  for (const Json& prize : takeStars(city, field::kStages, stage.ListID, asked.star,
           [&](int32_t star) { return stage.GetStageStartRewardByIndex(star); }))
    all.push_back(prize);
  return all;
}

// --- Stages that the player can win once a week: the tower, and the town hall's military affairs.

// Returns null if these military affairs aren't those of this week.
JsonObject* findAffair(City& city, std::string_view codeName) {
  for (Json& each : listIn(city.stored, field::kAffairs))
    if (each.at(key::kCodeName).as_string() == codeName) return &each.as_object();
  return nullptr;
}

bool isOpen(City& city, const PVE_Challenge_MissionTableItem& floor) {
  return city.meets(floor) && !hasPassed(city, floor.ListID);
}
bool isOpen(City& city, const QuestStageTableItem& stage) {
  return findAffair(city, stage.QuestMission) && city.meets(stage) && !hasPassed(city, stage.ListID);
}

template <class Row>
void beginStageOfWeek(City& city, const Row& stage, const Battle& battle) {
  if (isOpen(city, stage)) {
    std::erase(city.stored.serverOnly.closedStages, stage.ListID.str());  // it can't be won twice in a week
    return beginBattle(city, battle);
  }
  if (!beginAtClosedStage(city, stage.ListID.str(), battle))
    throw Refusal("The stage {} isn't open: it is locked, already won, or not one of this week", stage.ListID.view());
}

template <class Row>
void closeStages(City& city) {
  for (const Row& stage : city.tables.get<Row>())
    if (isOpen(city, stage)) closeStage(city, stage.ListID.str());
}

// --- The tower. The player starts at the bottom each week. The first victory ever on a floor gives a larger prize.

void enterTower(City& city, const C2S_ClimbingTower_Init& asked) {
  beginStageOfWeek(city, stageOf<PVE_Challenge_MissionTableItem>(city, asked.stageId), {"tower", asked.stageId});
}

JsonArray leaveTower(City& city, const C2S_ClimbingTower_Result& asked) {
  const UnfinishedBattle battle = endBattle(city, "tower", asked.star);
  if (asked.star == 0) return {};
  const auto& stage = stageOf<PVE_Challenge_MissionTableItem>(city, battle.target);
  const int32_t floor = rules::floorOf(stage.ListID, city.tables.get<PVE_Challenge_MissionTableItem>());
  if (isOfThisWeek(city, battle)) city.stored[field::kTower] = floor;
  if (floor <= city.stored.serverOnly.highestFloor) return city.gainPrize(city.prices("req_win_" + stage.ListID.str()));
  city.stored.serverOnly.highestFloor = floor;
  return city.gainPrize(city.prices(stage.StageReward));
}

// --- The town hall's military affairs. They change each week. The player must collect the prizes. In a new week, the
// player gets those that are left.

bool isTaken(const JsonObject& affair, std::string_view stage) {
  return std::ranges::count(affair.at(key::kRewardedStages).as_array(), Json(stage)) > 0;
}

void givePrizesLeft(City& city) {
  for (const Json& affair : listIn(city.stored, field::kAffairs))
    for (const Json& won : affair.at(key::kPassedStages).as_array())
      if (const auto* const stage = city.tables.get<QuestStageTableItem>().find(jsonText(won));
          stage && !isTaken(affair.as_object(), stage->ListID))
        city.gain(stage->Reward);
}

void enterAffair(City& city, const C2S_Affair_Init& asked) {
  const auto& stage = stageOf<QuestStageTableItem>(city, asked.stageId);
  beginStageOfWeek(city, stage, {"affair", asked.stageId, city.prices(stage.CostReq)});
}

void leaveAffair(City& city, const C2S_Affair_Result& asked) {
  const UnfinishedBattle battle = endBattle(city, "affair", asked.star);
  if (asked.star == 0) return;
  const auto& stage = stageOf<QuestStageTableItem>(city, battle.target);
  JsonObject* const affair = findAffair(city, stage.QuestMission);
  if (!affair || !isOfThisWeek(city, battle)) return void(city.gain(stage.Reward));  // it can't be collected any more
  listIn(*affair, key::kPassedStages).push_back(Json(stage.ListID.view()));
}

JsonArray takeAffairPrize(City& city, const C2S_Affair_Reward& asked) {
  const auto& stage = stageOf<QuestStageTableItem>(city, asked.stage);
  JsonObject* const affair = findAffair(city, stage.QuestMission);
  if (!affair) return {};  // a new week has just begun, and the player has got the prize
  if (stage.QuestMission != asked.event || !hasPassed(city, asked.stage) || isTaken(*affair, asked.stage))
    throw Refusal("The stage '{}' of the military affairs '{}' has no prize: it isn't passed, or the prize is taken",
        asked.stage, asked.event);
  listIn(*affair, key::kRewardedStages).push_back(Json(asked.stage));
  return city.gain(stage.Reward);
}

// --- Levels. A search for opponents can also find a level.

void enterLevel(City& city, const C2S_PVE_Level_InitUnit& asked) {
  const auto& level = stageOf<PVE_LEVELTableItem>(city, asked.listID);
  city.require(level);
  beginBattle(city, {.mode = "level",
                        .target = asked.listID,
                        .price = {{"Pnt", "Pnt_AP", level.consume}},
                        .loot = {level.gold_limit, level.food_limit}});
}

void leaveLevel(City& city, const C2S_PVE_Level_Result& asked) {
  const auto& level = fought<PVE_LEVELTableItem>(city, "level", asked.star, {asked.gold, asked.food});
  const Loot more = lootBonus(city, {asked.gold, asked.food});
  city.gain({{"Res", "Gold", asked.gold + more.gold}, {"Res", "Elixir", asked.food + more.food}});
  takeStars(
      city, field::kLevels, level.ListID, asked.star, [&](int32_t star) { return level.Getstar_award_ByIndex(star); });
  JsonObject& progress = groupIn(groupIn(city.stored, field::kLevels), JsonKey(level.ListID));
  progress[key::kLevelId] = level.ListID.view();
  progress[key::kBattleTime] = toMs(city.now);
}

// --- Stages of the edition for reviewers. Only the first victory gives a prize.

void passExamined(City& city, const C2S_Majia_PVE_Result& asked) {
  if (!city.isUnderReview()) throw Refusal("The stage {} is only for reviewers", asked.listID);
  const auto& stage = stageOf<ExamineTableItem>(city, asked.listID);
  if (!stage.PreStage.empty() && !hasPassed(city, stage.PreStage))
    throw Refusal("The stage {} isn't open yet", asked.listID);
  if (groupIn(city.stored, field::kExamined).emplace(asked.listID, true).second) city.gain(stage.Reward);
}

const Handlers kStages = {
    enterWorldMap,
    leaveWorldMap,
    enterEventStage,
    leaveEventStage,
    enterTower,
    leaveTower,
    enterAffair,
    leaveAffair,
    takeAffairPrize,
    enterLevel,
    leaveLevel,
    passExamined,
};

}  // namespace

bool hasPassed(City& city, std::string_view stage) {
  if (const auto* const level = city.tables.get<PVE_LEVELTableItem>().find(stage))
    return starsOf(city, field::kLevels, stage) >= level->end;
  if (const int32_t floor = rules::floorOf(stage, city.tables.get<PVE_Challenge_MissionTableItem>()); floor > 0)
    return floor <= number(city.stored, field::kTower);
  if (city.tables.get<ExamineTableItem>().find(stage)) return groupIn(city.stored, field::kExamined).contains(stage);
  if (city.tables.get<QuestStageTableItem>().find(stage))
    return std::ranges::any_of(listIn(city.stored, field::kAffairs),
        [&](const Json& each) { return std::ranges::count(each.at(key::kPassedStages).as_array(), Json(stage)) > 0; });
  return starsOf(city, field::kStages, stage) > 0;
}

void beginStagesOfWeek(City& city) {
  closeStages<PVE_Challenge_MissionTableItem>(city);
  closeStages<QuestStageTableItem>(city);
  givePrizesLeft(city);
  city.stored[field::kTower] = 0;
  std::vector<std::string_view> affairs;
  for (const QuestStageTableItem& stage : city.tables.get<QuestStageTableItem>())
    if (std::ranges::find(affairs, stage.QuestMission.view()) == affairs.end()) affairs.push_back(stage.QuestMission);
  city.stored[field::kAffairs] = JsonArray();
  if (affairs.empty()) return;
  const int64_t week = rules::weekOf(city.now);
  city.stored[field::kAffairs] = {{{key::kCodeName, affairs[static_cast<size_t>(week) % affairs.size()]},
      {key::kPassedStages, JsonArray()}, {key::kRewardedStages, JsonArray()},
      {key::kStartTime, toMs(rules::beginningOfWeek(week))}, {key::kEndTime, toMs(rules::beginningOfWeek(week + 1))}}};
  city.tell("C2S_Affair_Push", city.stored[field::kAffairs]);
}

}  // namespace Ostra
