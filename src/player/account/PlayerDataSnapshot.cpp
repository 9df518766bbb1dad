#include "account/PlayerDataSnapshot.h"

#include "account/PlayerInfo.h"
#include "buildings/BuildingData.h"
#include "buildings/MapRawData.h"
#include "buildings/WorkShopModel.h"
#include "heroes/BattleSkillData.h"
#include "heroes/FeatTalentData.h"
#include "heroes/HeroData.h"
#include "heroes/PlayerBattleSkillData.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/PlayerSoldierData.h"
#include "state/BuffContainer.h"
#include "state/CityPropertyValueData.h"
#include "state/PlayerData.h"
#include "state/PlayerEquipmentData.h"
#include "state/PlayerFragmentData.h"
#include "state/PlayerItemData.h"
#include "state/VipData.h"
#include "tables/EquipmentTableItem.h"
#include "tables/TimeHelper.h"
#include "tables/unitTableItem.h"

namespace Ostra {

using namespace GameData;

namespace {

std::string idText(const std::string& id) { return id; }
std::string idText(int64_t id) { return std::to_string(id); }
std::string idText(BattleLineupType id) { return std::to_string(static_cast<int32_t>(id)); }

// Sorts the entries by id, so that the order in which they were added doesn't matter.
template <class Collection, class Write>
Json writeById(const Collection& collection, const Write& write) {
  std::map<std::string, Json> byId;
  for (const auto& [id, entry] : collection) byId[idText(id)] = write(entry);
  JsonObject all;
  for (auto& [id, entry] : byId) all[id] = std::move(entry);
  return all;
}

template <class T>
Json ids(const std::array<std::shared_ptr<T>, HeroData::kSlots>& slots) {
  JsonArray all;
  for (const auto& held : slots) all.push_back(held ? held->GUID : 0);
  return all;
}

int64_t milliseconds(WallTime time) { return TimeHelper::DateTimeToJavaLongTime(time); }

Json writePlayer() {
  const VipData& vip = VipData::Instance();
  return {{"name", player().name()}, {"level", player().level()}, {"exp", player().exp()}, {"head", player().Head()},
      {"title", player().Title()}, {"featLevel", player().FeatLevel()}, {"gold", player().gold()},
      {"maxGold", player().max_gold()}, {"food", player().food()}, {"maxFood", player().max_food()},
      {"gem", player().Gem()}, {"ap", player().ap()}, {"maxAp", player().max_ap()}, {"ep", player().ep()},
      {"maxEp", player().max_ep()}, {"fp", player().fp()}, {"maxFp", player().max_fp()}, {"vipLevel", vip.VipLevel()},
      {"vipExp", vip.VipExp()}};
}

// Leaves out entries with default values: a missing entry and 0 mean the same.
template <class Collection, class Write>
Json writeUnlessNone(const Collection& collection, const Write& write) {
  JsonObject all = writeById(collection, write).as_object();
  const Json none = write({});
  for (auto entry = all.begin(); entry != all.end();)
    entry = entry->value() == none ? all.stable_erase(entry) : entry + 1;
  return all;
}

Json writeNumber(int32_t number) { return number; }

Json writeTokens() { return writeUnlessNone(player().tokens(), &writeNumber); }

Json writeItems() {
  return writeById(PlayerItemData::Instance(), [](const auto& item) { return Json(item->Num()); });
}

Json writeFragments() {
  JsonObject all;
  for (int32_t type = 1; type <= static_cast<int32_t>(FragmentType::Armor); ++type)
    for (const auto& fragment : PlayerAllFragmentData::Instance().GetAll(static_cast<FragmentType>(type)))
      if (fragment->Amount() != 0) all[fragment->ListID()] = fragment->Amount();
  return all;
}

Json writeEquipment() {
  return writeById(PlayerEquipmentData::Instance(), [](const auto& piece) -> Json {
    JsonObject specialities;
    for (const auto& [id, special] : piece->EquipmentSpecialDic)
      specialities[std::to_string(id)] = special.SpecialEffect;
    return {{"codeName", piece->tableEquipment ? piece->tableEquipment->ListID.view() : ""}, {"level", piece->levels},
        {"star", piece->star}, {"specialities", specialities}};
  });
}

Json writeSoldiers() {
  return writeById(PlayerSoldierData::Instance(), [](const auto& soldier) -> Json {
    return {
        {"codeName", soldier->tableSoldier ? soldier->tableSoldier->ListID.view() : ""}, {"level", soldier->levels}};
  });
}

Json writeHeroes() {
  return writeById(PlayerHeroData::Instance(), [](const auto& hero) -> Json {
    JsonObject masteries;
    for (const auto& [id, mastery] : hero->masteryMap) masteries[id] = mastery.level;
    return {{"codeName", hero->ListID}, {"level", hero->Level}, {"star", hero->Star}, {"tupoCount", hero->tupoCount},
        {"awakenCount", hero->AwakenCount}, {"isLocked", hero->IsLocked},
        {"potential", TypeConverter<OrderedMap<std::string, int32_t>>::write(hero->potentialMap)},
        {"drawnPotential", TypeConverter<OrderedMap<std::string, int32_t>>::write(hero->drawnPotential)},
        {"fosterStair", hero->fosterStair}, {"masteries", masteries}, {"masteryExp", hero->masteryExp},
        {"soldiers", ids(hero->AddditionSoldier)}, {"equipment", ids(hero->EquipmentIds)}};
  });
}

Json writeLineups() {
  return writeById(
      LineupData::Instance(), [](const LineupVO& lineup) { return TypeConverter<LineupVO>::write(lineup); });
}

Json writeTactics() {
  return writeById(PlayerBattleSkillData::Instance(), [](const auto& skill) { return Json(skill->Skill_Level()); });
}

Json writeTalents() {
  return writeById(FeatTalentData::Instance().All(), [](const auto& talent) { return Json(talent->CurLevel); });
}

Json writeCity() {
  JsonObject buildings;
  const PlayerInfo::City& city = PlayerInfo::Instance().MapRawData();
  if (!city) return buildings;
  for (const auto& building : city->GetBuildingDatas())
    buildings[std::to_string(building->Guid)] = {{"listID", building->ListID}, {"x", building->PosX},
        {"y", building->PosY}, {"isCreating", building->is_Creating}, {"start", milliseconds(building->StartBuildTime)},
        {"collected", milliseconds(building->last_collect_time)}};
  return buildings;
}

Json writeWorks() {
  JsonArray works;
  for (const auto& [place, work] : PlayerInfo::Instance().PlayersWorks) works.push_back(Json(work->TableID));
  return works;
}

Json writeProperties() {
  const CityPropertyValueData& properties = CityPropertyValueData::Instance();
  return {{"times", writeUnlessNone(properties.propertyTimesMap,
                        [](const TimesVO& times) { return TypeConverter<TimesVO>::write(times); })},
      {"numbers", writeUnlessNone(properties.propertyIntValue, &writeNumber)},
      {"texts", writeById(properties.propertyStringValue, [](const std::string& value) { return Json(value); })}};
}

Json writeBuffs() {
  JsonArray buffs;
  for (const auto& [action, held] : ServerBuffData::Instance().GetAll())
    for (const auto& buff : held) buffs.push_back({{"buffId", buff->buffId}, {"endTime", buff->endTime}});
  return buffs;
}

struct SnapshotSection {
  const char* name;
  Json (*write)();
};
constexpr SnapshotSection kSections[] = {
    {"city", &writeCity},
    {"player", &writePlayer},
    {"tokens", &writeTokens},
    {"lineups", &writeLineups},
    {"heroes", &writeHeroes},
    {"soldiers", &writeSoldiers},
    {"equipment", &writeEquipment},
    {"items", &writeItems},
    {"fragments", &writeFragments},
    {"tactics", &writeTactics},
    {"talents", &writeTalents},
    {"buffs", &writeBuffs},
    {"works", &writeWorks},
    {"properties", &writeProperties},
};

}  // namespace

Json PlayerDataSnapshot::ToJson() {
  JsonObject all;
  for (const SnapshotSection& section : kSections) all[section.name] = section.write();
  return all;
}

}  // namespace Ostra
