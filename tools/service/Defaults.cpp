#include "Defaults.h"

#include "RemovedRows.h"
#include "tables/heroTableItem.h"

namespace Ostra {

void complete(JsonObject& thing) {
  static const Json kMore = parseJson(R"({
      "TrainHero": {"att": [], "herosDrink": [], "heros": []},
      "Draft": {"att": [], "type": "", "endDraftTime": 0},
      "Work": {"fire": "0"},
      "TechLab": {"techLabLevels": [], "levelUpCodeName": "", "lasttime": 0},
      "ClanBld": {"signIn": 0, "dailyDonateTimes": 0},
      "Gate": {"endTime": 0},
      "Shenqi": {"shenqiId": 1, "shenqiExp": 0},
      "": {"level": 1, "taskList": [], "buffs": [], "tmpStorageValue": 0}
    })",
      "the default members of buildings and decorations");
  for (const std::string& kind : {nameOf(thing), std::string()})  // the empty name stands for all of them
    if (const Json* const more = kMore.as_object().if_contains(kind))
      for (const auto& each : more->as_object())
        if (!thing.contains(each.key())) thing[each.key()] = each.value();
}

void completeHero(const GameTables& tables, JsonObject& hero) {
  const auto* const kind = tables.get<heroTableItem>().find(nameOf(hero));
  if (!kind) return;
  const auto have = [&hero](JsonKey key, Json value) {
    if (!hero.contains(key)) hero[key] = std::move(value);
  };
  JsonObject masteries;
  for (int32_t i = 0; i < kind->MasteryNum; ++i) masteries[kind->GetMasteryIDByIndex(i).view()] = {{key::kLevel, 0}};
  have(key::kMasteries, std::move(masteries));
  have(key::kFosterSlots, {{"1", false}, {"2", false}, {"3", false}, {"4", false}, {"5", false}});
  have(key::kPotential, {{"MaxHP", 0}, {"SecondAttack", 0}, {"Technique", 0}, {"SecondCityAttack", 0}, {"Defence", 0}});
  for (const JsonKey slots : {key::kSoldierSlots, key::kGearSlots}) have(slots, JsonArray(5, 0));
  for (const JsonKey count : {key::kStars, key::kBreakthroughs, key::kAwakenings, key::kFosterStair, key::kIsLocked})
    have(count, 0);
  have(key::kLegionGrade, 1);
}

namespace {

// Adds members that `initial` has and `value` lacks. Doesn't look into lists.
void addMissing(Json& value, const Json& initial) {
  if (value.is_null()) value = initial;
  if (!value.is_object() || !initial.is_object()) return;
  for (const auto& each : initial.get_object()) addMissing(value.get_object()[each.key()], each.value());
}

}  // namespace

void completeCity(const GameTables& tables, const Json& newCity, StoredCity& city) {
  for (const auto& each : newCity.as_object()) addMissing(city[CityDataField(each.key())], each.value());
  setAsideRecordsWithoutRow(tables, city);
  for (Json& each : listIn(city, field::kThings)) {
    JsonObject& thing = each.as_object();
    complete(thing);
    if (!thing.contains(key::kHeroes)) continue;
    for (Json& hero : listIn(thing, key::kHeroes)) completeHero(tables, hero.as_object());
  }
  armourIn(city);
}

}  // namespace Ostra
