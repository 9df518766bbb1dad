#include "RemovedRows.h"

#include <algorithm>
#include <functional>

#include "City.h"
#include "rules/Gear.h"
#include "tables/BuffTableItem.h"
#include "tables/EquipmentTableItem.h"
#include "tables/Feat_talentTableItem.h"
#include "tables/FragmentTableItem.h"
#include "tables/ItemTableItem.h"
#include "tables/PVE_LEVELTableItem.h"
#include "tables/QuestStageTableItem.h"
#include "tables/Random_taskTableItem.h"
#include "tables/SpellTableItem.h"
#include "tables/SpoilTableItem.h"
#include "tables/Unit_draftTableItem.h"
#include "tables/UserArmorTableItem.h"
#include "tables/UserShenqiTableItem.h"
#include "tables/decoratesTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/item_buffTableItem.h"
#include "tables/obstaclesTableItem.h"
#include "tables/reqTableItem.h"
#include "tables/tokenTableItem.h"
#include "tables/workTableItem.h"

namespace Ostra {

namespace {

// Returns true if the tables have a row for the record. Kinds without levels ignore `level`.
using HasRow = std::function<bool(const JsonObject& record, int32_t level)>;

template <class Row>
HasRow rowNamedBy(const GameTables& tables, JsonKey id) {
  return [&tables, id](const JsonObject& record, int32_t) { return tables.get<Row>().find(textIn(record, id)); };
}

bool hasTactic(const GameTables& tables, std::string_view tactic, int32_t level) {
  return std::ranges::any_of(tables.get<SpellTableItem>(),
      [&](const SpellTableItem& row) { return row.Level == level && row.ClientCodename == tactic; });
}

// Lowers the level of the record to the highest one with a row, but remembers the original level. Returns false if no
// level has a row.
bool fitLevel(JsonObject& record, const HasRow& hasRow) {
  const int32_t reached = std::max({number(record, key::kLevel), number(record, key::kReachedLevel), 1});
  int32_t level = reached;
  while (level > 0 && !hasRow(record, level)) --level;
  if (level == 0) return false;
  if (record.contains(key::kLevel)) record[key::kLevel] = level;
  if (level < reached)
    record[key::kReachedLevel] = reached;
  else
    record.erase(key::kReachedLevel);
  return true;
}

class RecordsWithoutRow {
public:
  explicit RecordsWithoutRow(StoredCity& city) : all_(city.serverOnly.withoutRow) {}

  bool hasRemovedAny = false;  // since the last login

  // Moves the records without a row out of this list, and returns the others to it. `name` identifies the list.
  void update(const std::string& name, JsonArray& records, const HasRow& hasRow) {
    const Json before = take(name);
    if (const JsonArray* const returning = before.if_array())
      records.insert(records.end(), returning->begin(), returning->end());
    const auto isWithoutRow = [&](Json& record) { return !fitLevel(record.as_object(), hasRow); };
    JsonArray removed;
    for (Json& record : records)
      if (isWithoutRow(record)) removed.push_back(withoutPlaces(record.as_object()));
    if (removed.empty()) return;
    eraseIf(records, isWithoutRow);
    hasRemovedAny = hasRemovedAny || removed != before;
    all_[name] = std::move(removed);
  }

  // Does the same with the id of a job that runs in a building; empty: none runs.
  void updateJob(const std::string& name, Json& job, const std::function<bool(const std::string& id)>& hasRow) {
    if (jsonText(job).empty()) job = take(name);
    if (job.is_null()) job = "";
    if (jsonText(job).empty() || hasRow(jsonText(job))) return;
    all_[name] = std::exchange(job, "");
  }

  // Returns the highest level with a row up to `level`; 0: none has a row. The original level returns with its row.
  int32_t updateLevel(const std::string& name, int32_t level, const std::function<bool(int32_t level)>& hasRow) {
    if (const Json before = take(name); !before.is_null()) level = before.to_number<int32_t>();
    int32_t left = level;
    while (left > 0 && !hasRow(left)) --left;
    if (left < level) all_[name] = level;
    return left;
  }

private:
  Json take(const std::string& name) {
    const auto found = all_.find(name);
    return found == all_.end() ? Json() : std::move(all_.extract(found).mapped());
  }

  // A removed hero leaves its lineups, and other heroes can get its soldiers and equipment.
  static JsonObject withoutPlaces(JsonObject record) {
    for (const JsonKey place :
        {key::kIsAttacker, key::kIsDefender, key::kIsInArena, key::kSoldierSlots, key::kGearSlots})
      record.erase(place);
    return record;
  }

  std::map<std::string, Json>& all_;
};

bool hasThing(const GameTables& tables, std::string_view name, int32_t level) {
  const std::string listID = fmt::format("{}{}", name, level);
  return City::findRow(tables, name, level) || tables.get<decoratesTableItem>().find(listID) ||
         tables.get<obstaclesTableItem>().find(listID);
}

// Updates the heroes, the tactics and the work in a building.
void updateContents(const GameTables& tables, JsonObject& building, RecordsWithoutRow& removed) {
  const auto nameOfList = [&](JsonKey list) { return fmt::format("{} of {}", list.name, idOf(building)); };
  if (building.contains(key::kHeroes))
    removed.update(
        nameOfList(key::kHeroes), listIn(building, key::kHeroes), rowNamedBy<heroTableItem>(tables, key::kCodeName));
  if (building.contains(key::kTactics)) {
    JsonArray& known = listIn(building, key::kTactics);
    removed.update(nameOfList(key::kTactics), known,
        [&](const JsonObject& tactic, int32_t level) { return hasTactic(tables, nameOf(tactic), level); });
    removed.updateJob(nameOfList(key::kStudiedTactic), building[key::kStudiedTactic], [&](const std::string& tactic) {
      const auto last = std::ranges::find(known, tactic, [](const Json& each) { return nameOf(each); });
      return hasTactic(tables, tactic, last == known.end() ? 1 : levelOf(*last) + 1);
    });
  }
  if (building.contains(key::kDraftEnd)) {
    const auto kindOf = [&](const std::string& draft) { return tables.get<Unit_draftTableItem>().find(draft); };
    removed.updateJob(nameOfList(key::kType), building[key::kType], kindOf);
    const Unit_draftTableItem* const running = kindOf(textIn(building, key::kType));
    setAttribute(building, "draftCount", running ? running->Num : 0);
  }
  if (building.contains(key::kArtefact)) {
    const int32_t artefact =
        removed.updateLevel(nameOfList(key::kArtefact), jsonInteger<int32_t>(building[key::kArtefact]),
            [&](int32_t id) { return tables.get<UserShenqiTableItem>().find(std::to_string(id)) != nullptr; });
    building[key::kArtefact] = std::max(artefact, 1);
  }
  removed.update(
      nameOfList(key::kBuffs), listIn(building, key::kBuffs), rowNamedBy<item_buffTableItem>(tables, key::kId));
  removed.update(nameOfList(key::kTasks), listIn(building, key::kTasks), [&](const JsonObject& task, int32_t) {
    if (const Json* const level = task.if_contains(key::kTargetLevel))
      return hasThing(tables, nameOf(building), level->to_number<int32_t>());
    const bool isWorkshopJob = task.contains(key::kFinishTime);
    return !isWorkshopJob || tables.get<workTableItem>().find(nameOf(task));
  });
}

void updateTalents(const GameTables& tables, StoredCity& city, RecordsWithoutRow& removed) {
  JsonObject* const learnt = groupIn(city, field::kWho)[key::kTalents].if_object();
  if (!learnt) return;
  for (auto& talent : *learnt) {
    const int32_t left = removed.updateLevel(fmt::format("the talent {}", std::string_view(talent.key())),
        std::stoi(jsonText(talent.value())), [&](int32_t level) {
          return std::ranges::any_of(tables.get<Feat_talentTableItem>(), [&](const Feat_talentTableItem& row) {
            return row.Level == level && row.Action == std::string_view(talent.key());
          });
        });
    talent.value() = std::to_string(left);
  }
}

bool hasRecord(const JsonArray& records, const Json& id) {
  return std::ranges::any_of(records, [&](const Json& each) { return each.at(key::kId) == id; });
}

// Removes the ids of heroes, soldiers, equipment and armour that have just been set aside.
void removeOldIds(StoredCity& city) {
  JsonArray heroes, tactics;
  for (Json& each : listIn(city, field::kThings)) {
    JsonObject& building = each.as_object();
    if (building.contains(key::kTactics)) tactics = listIn(building, key::kTactics);
    if (!building.contains(key::kHeroes)) continue;
    for (Json& hero : listIn(building, key::kHeroes))
      for (const auto& [slots, list] :
          {std::pair(key::kSoldierSlots, field::kSoldiers), std::pair(key::kGearSlots, field::kEquipment)})
        for (Json& slot : listIn(hero.as_object(), slots))
          if (!hasRecord(listIn(city, list), slot)) slot = 0;
    heroes = listIn(building, key::kHeroes);
  }
  const auto isGone = [&](const Json& place) { return !hasRecord(heroes, place.at(key::kHeroId)); };
  for (const CityDataField lineup : {field::kAttackers, field::kDefenders, field::kArenaLineup})
    eraseIf(listIn(groupIn(city, lineup), key::kLineupHeroes), isGone);
  if (JsonObject* const drill = city[field::kDrillLineup].if_object();
      drill && std::ranges::any_of(listIn(*drill, key::kLineupHeroes), isGone))
    city[field::kDrillLineup] = nullptr;
  eraseIf(listIn(groupIn(city, field::kAttackers), key::kUsedTactics), [&](const Json& used) {
    return std::ranges::none_of(tactics, [&](const Json& known) { return known.at(key::kCodeName) == used; });
  });
  JsonObject& armour = armourIn(city);
  for (auto& place : armour[key::kPlaces].as_object())
    if (Json& piece = place.value().as_object()[key::kPiece]; !hasRecord(listIn(armour, key::kPieces), piece))
      piece = 0;
}

// Removes records without a row that needn't return: offers are replaced each day or week, and a report is only shown.
void removeTemporaryRecords(const GameTables& tables, StoredCity& city) {
  const auto update = [](JsonArray& records, const HasRow& hasRow) {
    eraseIf(records, [&](const Json& record) { return !hasRow(record.as_object(), 1); });
  };
  update(listIn(groupIn(city, field::kBounties), key::kBountyTasks),
      rowNamedBy<Random_taskTableItem>(tables, key::kTaskId));
  update(listIn(city, field::kOffers), rowNamedBy<reqTableItem>(tables, key::kCodeName));
  update(listIn(city, field::kFinds), rowNamedBy<PVE_LEVELTableItem>(tables, key::kEvent));
  update(listIn(city, field::kAffairs), [&](const JsonObject& affair, int32_t) {
    return std::ranges::count(
        tables.get<QuestStageTableItem>(), nameOf(affair), [](const auto& stage) { return stage.QuestMission.view(); });
  });
  for (Json& report : listIn(city, field::kReports))
    update(listIn(report.as_object(), key::kHeroes), rowNamedBy<heroTableItem>(tables, key::kCodeName));
}

}  // namespace

void setAsideRecordsWithoutRow(const GameTables& tables, StoredCity& city) {
  RecordsWithoutRow removed(city);
  const auto update = [&](CityDataField list, const HasRow& hasRow) {
    removed.update(std::string(list.name), listIn(city, list), hasRow);
  };
  update(
      field::kThings, [&](const JsonObject& thing, int32_t level) { return hasThing(tables, nameOf(thing), level); });
  for (Json& each : listIn(city, field::kThings)) updateContents(tables, each.as_object(), removed);
  updateTalents(tables, city, removed);
  update(field::kSoldiers, [&](const JsonObject& soldier, int32_t level) {
    return rules::GearUpgradeRules(tables).soldierAt(nameOf(soldier), level) != nullptr;
  });
  update(field::kEquipment, rowNamedBy<EquipmentTableItem>(tables, key::kCodeName));
  update(field::kSpoils, rowNamedBy<SpoilTableItem>(tables, key::kCodeName));
  update(field::kTokens, rowNamedBy<tokenTableItem>(tables, key::kType));
  update(field::kBuffs, rowNamedBy<BuffTableItem>(tables, key::kBuffId));
  for (const CityDataField fragments : {field::kHeroFragments, field::kSoldierFragments, field::kItemFragments,
           field::kEquipmentFragments, field::kArmourFragments})
    update(fragments, rowNamedBy<FragmentTableItem>(tables, key::kCodeName));
  removed.update(std::string(key::kGoods.name), listIn(groupIn(city, field::kGoods), key::kGoods),
      rowNamedBy<ItemTableItem>(tables, key::kType));
  removed.update(std::string(key::kPieces.name), listIn(armourIn(city), key::kPieces),
      rowNamedBy<UserArmorTableItem>(tables, key::kCodeName));
  if (removed.hasRemovedAny) removeOldIds(city);
  removeTemporaryRecords(tables, city);
}

}  // namespace Ostra
