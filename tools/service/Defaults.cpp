#include "Defaults.h"

#include "tables/heroTableItem.h"

namespace Ostra {

constexpr std::pair<std::string_view, const char*> kMore[] = {
    {"TrainHero", R"({"att": [], "herosDrink": [], "heros": []})"},
    {"Draft", R"({"att": [], "type": "", "endDraftTime": 0})"}, {"Work", R"({"fire": "0"})"},
    {"TechLab", R"({"techLabLevels": [], "levelUpCodeName": "", "lasttime": 0})"},
    {"ClanBld", R"({"signIn": 0, "dailyDonateTimes": 0})"}, {"Gate", R"({"endTime": 0})"},
    {"Shenqi", R"({"shenqiId": 1, "shenqiExp": 0})"},
    {"", R"({"level": 1, "taskList": [], "buffs": [], "tmpStorageValue": 0})"},  // for all buildings and decorations
};

void complete(JsonObject& thing) {
  for (const auto& [codename, text] : kMore) {
    if (!codename.empty() && nameOf(thing) != codename) continue;
    const Json more = parseJson(text, codename);
    for (const auto& each : more.as_object())
      if (!thing.contains(each.key())) thing[each.key()] = each.value();
  }
}

void completeHero(const GameTables& tables, JsonObject& hero) {
  const auto* const kind = tables.get<heroTableItem>().find(jsonText(hero["codeName"]));
  if (!kind) return;
  const auto have = [&hero](std::string_view key, Json value) {
    if (!hero.contains(key)) hero[key] = std::move(value);
  };
  JsonObject masteries;
  for (int32_t i = 0; i < kind->MasteryNum; ++i) masteries[kind->GetMasteryIDByIndex(i).view()] = {{"level", 0}};
  have("masteryMap", std::move(masteries));
  have("fosterSlot", {{"1", false}, {"2", false}, {"3", false}, {"4", false}, {"5", false}});
  have("potentialMap", {{"MaxHP", 0}, {"SecondAttack", 0}, {"Technique", 0}, {"SecondCityAttack", 0}, {"Defence", 0}});
  for (const char* const slots : {"supportUnitIds", "equipmentIds"}) have(slots, JsonArray(5, 0));
  for (const char* const count : {"advanceCount", "tupoCount", "awakenCount", "fosterStair", "isLock"}) have(count, 0);
  have("legionGrade", 1);
}

JsonObject& armourIn(StoredCity& city) {
  Json& all = city[field::kArmour];
  if (!all.is_object()) {
    const JsonObject plain = {{"level", 1}, {"stars", 0}, {"piece", 0}};
    all = {{"places", {{"1", plain}, {"2", plain}, {"3", plain}, {"4", plain}}}, {"pieces", JsonArray()}};
  }
  return all.get_object();
}

}  // namespace Ostra
