#include "layout/Layouts.h"

#include <algorithm>
#include <set>

#include "account/PlayerInfo.h"
#include "buildings/BuildHelper.h"
#include "ground/GridQueries.h"
#include "heroes/BuildingAddress.h"
#include "heroes/HeroData.h"
#include "net/messages/City.h"
#include "state/LocalGameData.h"
#include "ui/Screens.h"

namespace Ostra {

using GameData::EditBuildData, GameData::EditHeroData, GameData::EditModelData;

namespace {

std::vector<Layouts::Building> cityBuildings() { return city().GetBuildingDatas(); }

// In a layout, an altar has the id of its hero, not the id of a building.
bool isAltar(const BuildingData& building) { return building.AssociateHeroKey != 0; }

// Writes entries as "id,x,y", separated by "-": "11,1,2-12,3,4".
template <class Entry>
std::string toText(const std::vector<Entry>& entries) {
  std::string text;
  for (const Entry& entry : entries)
    text += fmt::format("{}{},{},{}", text.empty() ? "" : "-", entry.instanceId, entry.x, entry.y);
  return text;
}

template <class Entry>
void removeAll(std::vector<Entry>& entries, const std::vector<Entry>& old) {
  const auto isSame = [](const Entry& a, const Entry& b) {
    return a.instanceId == b.instanceId && a.x == b.x && a.y == b.y;
  };
  for (const Entry& each : old) {  // removes the last entry that equals `each`
    const auto last =
        std::find_if(entries.rbegin(), entries.rend(), [&](const Entry& entry) { return isSame(entry, each); });
    if (last != entries.rend()) entries.erase(std::next(last).base());
  }
}

void cacheSaved(int32_t index, const Layouts::Layout& layout) {
  PlayerInfo::Instance().EditBuildGroupList[std::to_string(index)] = layout.EditBuildList;
  EditModelData::Instance().GetEditHeroGroupListByKey(index) = layout.EditHeroList;
}

// Applies a saved layout to the city. The request contains the positions of heroes, because only the device stores
// them.
void apply(int32_t index, bool showsMessage) {
  const std::string heroes = toText(EditModelData::Instance().GetEditHeroGroupListByKey(index));
  BuildingAddress::townHall().ask<ChangeLayoutResult>(
      C2S_Change_Building_LineUp{std::to_string(index), heroes.empty() ? "-1" : heroes},
      [showsMessage](const ChangeLayoutResult& reply) {
        if (reply.code != ChangeLayoutResult::kDone) return screens().DriftAlertName("UI_EditModel_18");
        if (showsMessage) screens().DriftAlertName("UI_EditModel_19");
      });
}

void erase(Layouts::Layout& layout, const BuildingData& building) {
  const auto from = [](auto& entries, int64_t id) {
    std::erase_if(entries, [id](const auto& entry) { return entry.instanceId == id; });
  };
  if (isAltar(building))
    from(layout.EditHeroList, building.AssociateHeroKey);
  else
    from(layout.EditBuildList, building.Guid);
}

// Returns the cells that a building would cover; null for cells outside the grid.
std::vector<const GridInfo*> cellsBelow(const BuildingData& building, int32_t x, int32_t y) {
  std::vector<const GridInfo*> cells;
  for (int32_t i = 0; i < building.gridW; ++i)
    for (int32_t j = 0; j < building.gridH; ++j) cells.push_back(ground().GridArray.find(x + i, y + j));
  return cells;
}

}  // namespace

int32_t Layouts::InUse() { return PlayerInfo::Instance().CurUseEditIndex; }

std::optional<Layouts::Layout> Layouts::Saved(int32_t index) {
  const auto* const buildings = PlayerInfo::Instance().EditBuildGroupList.find(std::to_string(index));
  if (!buildings) return {};
  return Layout{
      .EditBuildList = *buildings, .EditHeroList = EditModelData::Instance().GetEditHeroGroupListByKey(index)};
}

Layouts::Layout& Layouts::Edited(int32_t index) { return EditModelData::Instance().GetEditDataByKey(index); }
bool Layouts::HasChanges(int32_t index) { return index != InUse() && Edited(index).IsEdit; }
void Layouts::StoreUnsavedChanges() { PlayerInfo::Instance().SaveLocalEditModelData(); }

std::vector<Layouts::Building> Layouts::Movable() {
  std::vector<Building> movable = cityBuildings();
  std::erase_if(movable, [](const Building& each) { return !each->CoudldUseInEdit(); });
  return movable;
}

Layouts::Layout Layouts::OfCity() {
  Layout layout;
  for (const Building& each : Movable())
    if (isAltar(*each))
      layout.EditHeroList.push_back({each->AssociateHeroKey, each->PosX, each->PosY});
    else
      layout.EditBuildList.push_back({.instanceId = each->Guid, .x = each->PosX, .y = each->PosY});
  return layout;
}

// --- Single buildings.

std::optional<ivec2> Layouts::PositionIn(const Layout& layout, const BuildingData& building) {
  const auto find = [](const auto& entries, int64_t id) -> std::optional<ivec2> {
    const auto entry = std::ranges::find(entries, id, [](const auto& each) { return each.instanceId; });
    if (entry == entries.end()) return {};
    return ivec2(entry->x, entry->y);
  };
  return isAltar(building) ? find(layout.EditHeroList, building.AssociateHeroKey)
                           : find(layout.EditBuildList, building.Guid);
}

void Layouts::Put(int32_t index, const BuildingData& building) {
  EditModelData& data = EditModelData::Instance();
  Edited(index).IsEdit = true;
  if (isAltar(building))
    data.ChangeHeroData(index, building.AssociateHeroKey, building.PosX, building.PosY);
  else
    data.ChangeBuildData(index, building.Guid, building.PosX, building.PosY);
}

void Layouts::Remove(int32_t index, const BuildingData& building) {
  Edited(index).IsEdit = true;
  erase(Edited(index), building);
  StoreUnsavedChanges();
}

// --- Validation.

Layouts::Problems Layouts::CheckBuildListCouldUse(const Layout& layout) {
  std::set<const GridInfo*> fixed;  // cells of the buildings that can't be moved
  OrderedMap<int64_t, Building> unplaced;
  for (const Building& each : cityBuildings())
    if (each->CoudldUseInEdit())
      unplaced[each->Guid] = each;
    else
      for (const GridInfo* const cell : cellsBelow(*each, each->PosX, each->PosY)) fixed.insert(cell);

  Problems problems;
  const auto check = [&](const auto& entries, const auto& guidOf, auto& old) {
    for (const auto& entry : entries) {
      const Building* const found = unplaced.find(guidOf(entry.instanceId));
      if (!found) {
        old.push_back(entry);
        continue;
      }
      const Building building = *found;
      unplaced.erase(building->Guid);
      const std::vector<const GridInfo*> cells = cellsBelow(*building, entry.x, entry.y);
      const auto isIllegal = [&](const GridInfo* cell) {
        if (!isAltar(*building) && (!cell || cell->gridType != PassGridType::CANPASS)) return true;
        return cell && fixed.contains(cell);
      };
      if (std::ranges::any_of(cells, isIllegal)) problems.illegalList.push_back(building);
    }
  };
  check(layout.EditBuildList, [](int64_t id) { return id; }, problems.oldList);
  check(layout.EditHeroList, &BuildHelper::HeroGUIDToBuildGUID, problems.oldHeroList);
  for (const auto& [guid, building] : unplaced) problems.lackList.push_back(building);
  return problems;
}

Layouts::Layout Layouts::WithoutOutdated(Layout layout, const Problems& problems) {
  removeAll(layout.EditBuildList, problems.oldList);
  removeAll(layout.EditHeroList, problems.oldHeroList);
  return layout;
}

// --- Editing and saving.

void Layouts::BeginEditing(int32_t index) {
  Layout layout = HasChanges(index) ? Edited(index) : Saved(index).value_or(Layout());
  // Removes altars, which have ids below 0. The positions of altars are in `EditHeroList`.
  std::erase_if(layout.EditBuildList, [](const EditBuildData& entry) { return entry.instanceId < 0; });
  const Problems problems = CheckBuildListCouldUse(layout);
  layout = WithoutOutdated(std::move(layout), problems);
  for (const Building& each : problems.illegalList) erase(layout, *each);
  layout.IsEdit = Edited(index).IsEdit;
  Edited(index) = layout;
}

void Layouts::Store(int32_t index, const Layout& layout) {
  BuildingAddress::townHall().send(C2S_Save_Building_LineUp{std::to_string(index), toText(layout.EditBuildList)});
  cacheSaved(index, layout);
  StoreUnsavedChanges();
}

void Layouts::Save(int32_t index, const Layout& layout) {
  Store(index, WithoutOutdated(layout, CheckBuildListCouldUse(layout)));
  Edited(index) = {};
  StoreUnsavedChanges();
  if (index == InUse()) apply(index, false);
}

void Layouts::Use(int32_t index) {
  apply(index, true);
  Edited(InUse()).IsEdit = false;
  StoreUnsavedChanges();
  PlayerInfo::Instance().CurUseEditIndex = index;
}

void Layouts::SetInUse(const Layout& layout) {
  cacheSaved(InUse(), layout);
  Edited(InUse()) = {.IsEdit = Edited(InUse()).IsEdit};
}

}  // namespace Ostra
