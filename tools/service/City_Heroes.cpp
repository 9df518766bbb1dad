#include <algorithm>
#include <random>

#include "City.h"
#include "rules/Heroes.h"
#include "tables/ItemTableItem.h"
#include "tables/Unit_draftTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/hero_advanceTableItem.h"
#include "tables/hero_levelsTableItem.h"
#include "tables/townhall_levelsTableItem.h"
#include "tables/unitTableItem.h"
#include "tables/vipPrivilegeTableItem.h"

// What the player asks for heroes and soldiers, and what his bag holds.
namespace Ostra {

namespace {

using std::chrono::seconds;

constexpr const char *kToday = "smallDay", *kTodaysCount = "smallDayCount", *kWaiting = "draftCount";
constexpr int64_t kFirstHero = 1'000'000, kFirstSoldier = 2'000'000;  // the numbers of what is no building

int64_t newestOf(const JsonArray& all, int64_t first) {
  for (const Json& each : all) first = std::max(first, each.at("instanceId").to_number<int64_t>());
  return first;
}

}  // namespace

// ---- The tavern

void City::recruit(const C2S_Trainhero_Train_Hero& asked) {
  const rules::Recruiting* const way = rules::recruiting(asked.kind);
  if (!way) throw Refusal("Nobody is recruited in the way {}", static_cast<int32_t>(asked.kind));
  JsonObject& tavern = building("TrainHero");
  JsonArray& heroes = tavern["heros"].as_array();
  if (std::ssize(heroes) >= rowOf(tavern).HousingSpace) throw Refusal("The tavern has room for no more heroes");
  const auto globals = tables_.get<globalsTableItem>();
  if (asked.isFree) {
    if (!*way->pause) throw Refusal("Nobody comes for free in the way {}", static_cast<int32_t>(asked.kind));
    Json& last = attribute(tavern, way->lastFree);
    if (fromMs(last) + seconds(globals.find(way->pause)->NumberValue) > request_.time + kAhead)
      throw Refusal("It is too early for another free hero");
    last = toMs(request_.time);
  } else if (*way->voucher) {
    pay({{"Ite", way->voucher, 1}});
  } else {
    startDay();
    Json& count = attribute(tavern, kTodaysCount);
    const auto times = count.to_number<int32_t>();
    const std::string privilege = fmt::format("TrainHeroSmallDailyTimes{}", number(city_["cityVipInfo"].as_object(), "vipLevel"));
    const auto* const most = tables_.get<vipPrivilegeTableItem>().find(privilege);
    if (!most || times >= most->ModifyValue) throw Refusal("Nobody comes at the lower price any more today");
    pay({{"Gem", "Gem",
        globals.find("TRAIN_HERO_SMALL_NUM")->NumberValue +
            times * globals.find("TRAIN_HERO_SMALL_COUNT_ADD")->NumberValue}});
    count = times + 1;
  }
  std::vector<std::string> candidates;
  for (const heroTableItem& hero : tables_.get<heroTableItem>())
    if (hero.IsShow && hero.Quality >= way->lowest && hero.Quality <= way->highest) candidates.emplace_back(hero.ListID);
  std::mt19937_64 dice(static_cast<uint64_t>(toMs(request_.time)) + heroes.size());
  welcome(heroes, kFirstHero, "Her", {candidates.at(dice() % candidates.size())});
}

// What counts for one day only begins anew.
void City::startDay() {
  JsonObject& tavern = building("TrainHero");
  const int64_t today = std::chrono::floor<std::chrono::days>(request_.time).time_since_epoch().count();
  if (Json& day = attribute(tavern, kToday); day.to_number<int64_t>() != today) {
    day = today;
    attribute(tavern, kTodaysCount) = 0;
  }
}

JsonObject& City::hero(int64_t id) {
  for (Json& each : building("TrainHero")["heros"].as_array())
    if (each.at("instanceId").to_number<int64_t>() == id) return each.as_object();
  throw Refusal("The player has no hero {}", id);
}

void City::raiseLevel(const C2S_Trainhero_Train_Hero_Upgrade& asked) {
  JsonObject& raised = hero(asked.heroId);
  const heroTableItem& kind = *tables_.get<heroTableItem>().find(jsonText(raised.at("codeName")));
  const rules::HeroGrowth growth{tables_.get<hero_levelsTableItem>(), tables_.get<hero_advanceTableItem>()};
  if (asked.levels < 1) throw Refusal("A hero rises by no {} levels", asked.levels);
  int32_t price = 0;
  for (int32_t i = 0; i < asked.levels; ++i) {
    const int32_t level = levelOf(raised);
    const auto* const next = growth.nextLevel(kind, level, number(raised, "advanceCount"));
    if (!next || next->CityLevel > number(city_, "level"))
      throw Refusal("{} can't rise above level {}", std::string(kind.ListID), level);
    price += next->GetQualityExpByIndex(kind.Quality);
    raised["level"] = level + 1;
  }
  pay({{"Tok", std::string(kind.LevelExp), price}});
}

void City::raiseStar(const C2S_Trainhero_Train_Hero_Advanced& asked) {
  JsonObject& raised = hero(asked.heroId);
  const heroTableItem& kind = *tables_.get<heroTableItem>().find(jsonText(raised.at("codeName")));
  const rules::HeroGrowth growth{tables_.get<hero_levelsTableItem>(), tables_.get<hero_advanceTableItem>()};
  const int32_t star = number(raised, "advanceCount");
  const auto* const next = growth.nextStar(kind, star);
  if (!next || levelOf(raised) < next->ReqLevel)
    throw Refusal("{} of level {} gets no star {}", std::string(kind.ListID), levelOf(raised), star + 1);
  pay(needs(growth.atStar(kind, star)->ReqID));
  raised["advanceCount"] = star + 1;
}

// ---- Soldiers

void City::draft(const C2S_Unit_Draft& asked) {
  JsonObject& office = building("Draft");
  const auto* const kind = tables_.get<Unit_draftTableItem>().find(asked.listID);
  if (!kind || kind->DraftLevel > levelOf(office)) throw Refusal("There is no draft '{}' yet", asked.listID);
  Json& waiting = attribute(office, kWaiting);
  if (waiting.to_number<int32_t>() > 0) throw Refusal("The soldiers of the last draft weren't received yet");
  const auto* const hall = tables_.get<townhall_levelsTableItem>().find(std::to_string(townHallLevel()));
  if (!hall || std::ssize(city_["units"].as_array()) + kind->Num > hall->UnitHousingSpace)
    throw Refusal("There is no room for {} soldiers", kind->Num);
  pay(needs(kind->CostReq));
  waiting = kind->Num;
  office["type"] = asked.listID;
  office["endDraftTime"] = toMs(request_.time + seconds(rules::draftSeconds(kind->CostTime, rowOf(office).DraftTimeRate)));
}

void City::receiveSoldiers(const C2S_Unit_Draft_Reward&) {
  JsonObject& office = building("Draft");
  Json& waiting = attribute(office, kWaiting);
  const auto* const kind = tables_.get<Unit_draftTableItem>().find(jsonText(office["type"]));
  if (!kind || waiting.to_number<int32_t>() < 1 || fromMs(office["endDraftTime"]) > request_.time + kAhead)
    throw Refusal("No soldiers have come yet");
  std::vector<int32_t> weights;
  for (int32_t i = 0; i < kind->UintCount() && !kind->GetUintByIndex(i).empty(); ++i)
    weights.push_back(kind->GetUintWeightByIndex(i));
  std::mt19937_64 dice(static_cast<uint64_t>(toMs(request_.time)));
  std::discrete_distribution<int32_t> draw(weights.begin(), weights.end());
  std::vector<std::string> names;
  for (int32_t i = 0; i < kind->Num; ++i)
    names.emplace_back(tables_.get<unitTableItem>().find(kind->GetUintByIndex(draw(dice)))->ClientName);
  office["type"] = "";
  waiting = 0;
  JsonArray& units = city_["units"].as_array();
  const size_t before = units.size();
  welcome(units, kFirstSoldier, "Uni", names);
  for (size_t i = before; i < units.size(); ++i) {
    units[i].as_object()["isLock"] = 0;
    units[i].as_object()["speciality"] = JsonArray();
  }
}

// ---- The bag

void City::useItem(const C2S_Item_Use& asked) {
  const auto* const item = tables_.get<ItemTableItem>().find(asked.listID);
  if (!item || item->Output.empty() || asked.num < 1 || asked.num > 999)
    throw Refusal("{} '{}' can't be used", asked.num, asked.listID);
  pay({{"Ite", asked.listID, asked.num}});
  const std::vector<Need> gains = needs(item->Output, 100 * asked.num);
  gain(gains);
  data_ = JsonArray();
  for (const Need& each : gains) data_.as_array().push_back(entryOf(each, each.num));
}

// ---- What they share

JsonObject& City::building(std::string_view codename) {
  for (Json& each : things())
    if (nameOf(each.as_object()) == codename) return each.as_object();
  throw Refusal("The city has no {}", codename);
}

Json& City::attribute(JsonObject& building, std::string_view name) {
  JsonArray& all = building["att"].as_array();
  for (Json& each : all)
    if (jsonText(each.at("codeName")) == name) return each.as_object()["value"];
  all.push_back({{"codeName", name}, {"value", 0}});
  return all.back().as_object()["value"];
}

// New ones get their numbers, and are what the reply says.
void City::welcome(JsonArray& home, int64_t first, std::string_view catalog, const std::vector<std::string>& names) {
  JsonArray come;
  for (const std::string& name : names) {
    const int64_t id = newestOf(home, first) + 1;
    home.push_back({{"instanceId", id}, {"codeName", name}, {"level", 1}});
    come.push_back(entryOf({std::string(catalog), name, 1}, 1));
    come.back().as_object()["extend2"] = std::to_string(id);
  }
  tell("C2S_Add_Push", {{"mgsId", request_.message}, {"data", come}});
  data_ = std::move(come);
}

}  // namespace Ostra
