#include <ctime>

#include "../Defaults.h"
#include "../Handlers.h"
#include "Buildings.h"
#include "Feats.h"
#include "Home.h"
#include "net/messages/City.h"
#include "rules/Purse.h"
#include "tables/buildingsTableItem.h"

// Who comes home, from a login or from a battle, is told all of his city.
namespace Ostra {

namespace {

// The city as it is told: gold and food lie in its stores.
JsonObject told(City& city) {
  JsonObject told = city.kept;
  const auto store = [&](const char* what, int32_t buildingsTableItem::*capacity) {
    std::vector<Json*> held;
    std::vector<int32_t> capacities;
    for (Json& each : told["instances"].as_array()) {
      JsonObject& thing = each.as_object();
      const buildingsTableItem* const row = city.findRow(nameOf(thing), levelOf(thing));
      if (!row || row->*capacity == 0) continue;
      capacities.push_back(row->*capacity);
      held.push_back(&thing["num"]);
    }
    int32_t left = number(told, what);
    const std::vector<int32_t> shares = rules::spread(left, capacities);
    for (size_t i = 0; i < held.size(); ++i) {
      *held[i] = shares[i];
      left -= shares[i];
    }
    if (!held.empty()) *held.back() = shares.back() + left;  // more than they hold was won whole
    told.erase(what);
  };
  store("gold", &buildingsTableItem::MaxMoney);
  store("food", &buildingsTableItem::MaxFood);
  groupIn(told, "propertyIntValue")["ResetTownHallLevel"] = city.hallLevel();
  told.erase("newest");
  told.erase("secrets");
  return told;
}

}  // namespace

void beginDay(City& city) {
  const auto dayOf = [](WallTime time) {  // it begins at midnight here
    const std::time_t seconds = toMs(time) / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    return std::pair(local.tm_year, local.tm_yday);
  };
  Json& last = groupIn(city.kept, "propertyLongValue")["LoginTime"];
  const bool isNew = dayOf(fromMs(last)) != dayOf(city.now);
  last = toMs(city.now);
  if (!isNew) return;
  for (auto& each : groupIn(city.kept, "propertyIntValue"))
    if (each.key().starts_with("UnitDraft")) each.value() = 0;
  for (auto& each : groupIn(city.kept, "propertyTimesMap")) each.value().as_object()["dailyTimes"] = 0;
  groupIn(city.kept, "userExInfoVO")["lawDailyTimes"] = 0;
  setAttribute(city.building("TrainHero"), "smallDayCount", 0);
  city.kept["rarities"] = JsonArray();
}

namespace {

Json comeHome(City& city, const C2S_Return_Home&) {
  if (Json& founded = city.kept["createTime"]; founded.to_number<int64_t>() == 0) {
    founded = toMs(city.now);
    for (Json& points : listIn(city.kept, "recoverAtts")) points.as_object()["lastRecoverMs"] = founded;
  }
  if (!city.playerName().empty()) city.kept["name"] = city.playerName();
  for (Json& each : city.things()) complete(each.as_object());
  for (Json& hero : city.heroes()) completeHero(city.tables, hero.as_object());
  armourIn(city.kept);
  finishOverdueWork(city);
  beginDay(city);
  city.refillPoints();
  askQuestion(city);
  return {{"clientActivityDefs", JsonArray()}, {"city", told(city)}};
}

Json tellPoints(City& city, const C2S_Get_Point_Count& asked) {
  for (const Json& points : listIn(city.kept, "recoverAtts"))
    if (jsonText(points.at("codename")) == asked.codename)
      return {{"codename", asked.codename}, {"curPoint", jsonText(points.at("curPoint"))}};
  throw Refusal("There are no points '{}'", asked.codename);
}

const Handlers kHome = {comeHome, tellPoints};

}  // namespace
}  // namespace Ostra
