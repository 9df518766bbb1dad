#include "Home.h"

#include "../Cities.h"
#include "../Handlers.h"
#include "Activities.h"
#include "Arena.h"
#include "Battles.h"
#include "Buildings.h"
#include "Feats.h"
#include "Raids.h"
#include "Stages.h"
#include "Tasks.h"
#include "net/messages/City.h"
#include "rules/Daily.h"
#include "rules/Days.h"
#include "rules/Purse.h"
#include "tables/buildingsTableItem.h"
#include "tables/head_iconTableItem.h"

// The return to the city, from the login or a battle. The client gets the whole city.
namespace Ostra {

namespace {

// Returns the city in the format of the client, with gold and food distributed among its storage buildings.
StoredCity forClient(City& city) {
  StoredCity sent = city.stored;
  const auto store = [&](CityDataField what, int32_t buildingsTableItem::* capacity) {
    std::vector<Json*> held;
    std::vector<int32_t> capacities;
    for (Json& each : sent[field::kThings].as_array()) {
      JsonObject& thing = each.as_object();
      const buildingsTableItem* const row = city.findRow(nameOf(thing), levelOf(thing));
      if (!row || row->*capacity == 0) continue;
      capacities.push_back(row->*capacity);
      held.push_back(&thing[key::kNum]);
    }
    int32_t left = number(sent, what);
    const std::vector<int32_t> shares = rules::spread(left, capacities);
    for (size_t i = 0; i < held.size(); ++i) {
      *held[i] = shares[i];
      left -= shares[i];
    }
    // Gains can exceed the capacity of all buildings together. The last building gets this surplus.
    if (!held.empty()) *held.back() = shares.back() + left;
    sent.erase(what);
  };
  store(field::kGold, &buildingsTableItem::MaxMoney);
  store(field::kFood, &buildingsTableItem::MaxFood);
  groupIn(sent, field::kCounts)[key::kHallLevel] = city.hallLevel();
  // Start of the week in which the points of bounty tasks count.
  groupIn(sent, field::kBounties)[key::kWeek] = toMs(rules::beginningOfWeek(rules::weekOf(city.now)));
  // The rank also changes when other players win.
  groupIn(sent, field::kArena)[key::kPlaceInRanking] = arenaLadder(city).placeOf(city.id);
  sent[field::kHighestFloor] = city.stored.serverOnly.highestFloor;
  sent.erase(field::kNewest);
  return sent;
}

}  // namespace

JsonObject shownToOthers(City& city) {
  StoredCity shown = forClient(city);
  shown[field::kGems] = 0;
  for (auto& each : groupIn(shown, field::kVip))  // payments stay private
    if (each.key() != "vipLevel") each.value() = each.value().is_array() ? Json(JsonArray()) : Json(0);
  for (const CityDataField own : {field::kTokens, field::kReports, field::kFinds, field::kBuffs, field::kActivities})
    shown[own] = JsonArray();
  shown[field::kGoods] = {{"goods", JsonArray()}};
  // After the visit, the client keeps the values of these members if the visitor's own city doesn't have them.
  shown[field::kLayouts] = nullptr;
  for (const CityDataField own : {field::kLevels, field::kExamined}) shown.erase(own);
  return shown.clientData();
}

void beginDay(City& city) {
  const int64_t day = rules::dayOf(city.now), week = rules::weekOf(city.now);
  ServerOnlyPlayerData& serverOnly = city.stored.serverOnly;
  const int64_t lastDay = std::exchange(serverOnly.day, day);
  if (lastDay == day) return;
  for (auto& each : groupIn(city.stored, field::kCounts))
    if (rules::isDailyCounter(each.key())) each.value() = 0;
  for (auto& each : groupIn(city.stored, field::kRecruited)) each.value().as_object()[key::kRecruitsToday] = 0;
  groupIn(city.stored, field::kWho)[key::kLawsToday] = 0;
  setAttribute(city.building("TrainHero"), "smallDayCount", 0);
  city.stored[field::kOffers] = JsonArray();
  beginBattlesOfDay(city);
  beginTasksOfDay(city);
  if (std::exchange(serverOnly.week, week) != week) {
    beginStagesOfWeek(city);
    beginTasksOfWeek(city);
  }
  beginActivitiesOfDay(city);
  if (lastDay == 0) serverOnly.closedStages.clear();  // a new city had no stages before
}

namespace {

// In the edition for reviewers all heroes fight, up to the maximum.
JsonObject reviewersLineup(City& city) {
  constexpr size_t kMost = 5;
  JsonArray line;
  for (const Json& hero : city.heroes())
    if (line.size() < kMost)
      line.push_back({{"heroId", hero.at(key::kId)}, {"attackIndex", line.size() + 1}, {"pos", {{"x", 0}, {"y", 0}}}});
  return {{"lineupHeros", line}, {"spells", JsonArray()}};
}

// The player's first login: the city begins with full points and the portrait that the player has chosen.
void found(City& city) {
  city.stored[field::kFounded] = toMs(city.now);
  for (Json& points : listIn(city.stored, field::kPoints)) points.as_object()[key::kLastRefill] = toMs(city.now);
  if (city.tables.get<head_iconTableItem>().find(city.playerHead()))
    groupIn(city.stored, field::kWho)[key::kHead] = city.playerHead();
}

Json homeData(City& city) {
  Json answer = activitiesOf(city);
  JsonObject& home = answer.as_object()[key::kCity].emplace_object();
  home = forClient(city).clientData();
  home[field::kActivities] = answer.at("activitys");
  if (city.isUnderReview()) home[key::kReviewersLineup] = reviewersLineup(city);
  return answer;
}

Json comeHome(City& city, const C2S_Return_Home&) {
  city.cities.bringUpToDate(city.stored);
  if (const auto& fight = city.cities.simulateRaid)
    if (const auto raid = findDueRaid(city)) fight(*raid);
  if (city.stored[field::kFounded].to_number<int64_t>() == 0) found(city);
  if (!city.playerName().empty()) city.stored[field::kName] = city.playerName();

  // These steps come before the new day and the rankings, because they change the player's level and honour, on which
  // both depend.
  finishOverdueWork(city);
  leaveBattle(city);
  city.stored.serverOnly.met = {};

  beginDay(city);
  beginDrill(city);
  city.refillPoints();
  askQuestion(city);
  city.cities.ranks.update(city);
  JsonObject& times = groupIn(city.stored, field::kLongValues);
  times[key::kLoginTime] = toMs(city.now);
  times[key::kCreateTime] = city.stored[field::kFounded];

  // Raids on the city may have left messages about costs and gains. The answer already includes these, so the client
  // must not count them again.
  city.cities.forgetCostsAndGains(city.id);
  return homeData(city);
}

Json tellPoints(City& city, const C2S_Get_Point_Count& asked) {
  city.refillPoints();
  for (const Json& points : listIn(city.stored, field::kPoints))
    if (nameOf(points) == asked.codename)
      return {{"codename", asked.codename}, {"curPoint", textIn(points, key::kCurrentPoints)}};
  throw Refusal("The player has no points of type '{}'", asked.codename);
}

// The first part of the tutorial isn't stored here: it ends before the player has a city.
void finishTutorialPart(City& city, const C2S_Guide_Receive& asked) {
  constexpr size_t kMost = 100, kLongest = 32;
  JsonArray& finished = listIn(city.stored, field::kGuides);
  if (asked.guide.empty() || asked.guide.size() > kLongest || asked.step.size() > kLongest || finished.size() >= kMost)
    throw Refusal("The tutorial part '{}' can't be stored", asked.guide);
  groupIn(city.stored, field::kTexts)[key::kTutorialStep] = asked.step;
  if (asked.step.empty() && std::ranges::count(finished, Json(asked.guide)) == 0) finished.push_back(Json(asked.guide));
}

const Handlers kHome = {comeHome, tellPoints, finishTutorialPart};

}  // namespace
}  // namespace Ostra
