#include "buildings/MapRawData.h"

#include <array>

#include "buildings/BuildGroups.h"
#include "buildings/BuildHelper.h"
#include "core/EventHelper.h"
#include "heroes/HeroData.h"
#include "heroes/HeroDataHelper.h"
#include "rules/Buildings.h"
#include "rules/Ground.h"
#include "state/LocalGameData.h"
#include "tables/ExcelData.h"
#include "tables/TableHelper.h"
#include "tables/buildingsTableItem.h"
#include "tables/townhall_levelsTableItem.h"

namespace Ostra {

using ItemKind = MapRawData::ItemRawData::Type;

namespace {

constexpr int64_t kGateRuinId = 9999;

MapRawData::Building makeGateRuin() {
  const buildingsTableItem* row = TableHelper::GetBuildByTID(BuildTID::GATE_RUIN);
  if (!row) throw Error("The table buildings has no ruin of the gate");
  const auto ruin = std::make_shared<BuildingData>();
  ruin->FillFromShortData(
      BuildingDataType::Normal, row->ListID, MapRawData::GateRuinPosX, MapRawData::GateRuinPosY, kGateRuinId, 0, "");
  return ruin;
}

// Moves the gate to its fixed position. If there is no gate, adds its ruin.
void placeGate(std::vector<MapRawData::Building>& buildings) {
  const auto gate =
      std::ranges::find_if(buildings, [](const MapRawData::Building& each) { return each->tid == BuildTID::GATE; });
  if (gate == buildings.end()) return buildings.push_back(makeGateRuin());
  (*gate)->PosX = MapRawData::GatePosX;
  (*gate)->PosY = MapRawData::GatePosY;
}

MapRawData::ItemRawData onAltar(const MapRawData::Hero& hero, const MapRawData::Building& altar) {
  MapRawData::ItemRawData item(hero);
  item.ItemType = ItemKind::BuildAssocHero;
  item.ItemBuildData = altar;
  item.ListID = altar->ListID;
  item.Level = 1;
  return item;
}

// Reads the buildings or heroes of the city that is attacked in a battle. The data isn't trusted, so positions are
// limited.
template <class T>
std::vector<std::shared_ptr<T>> readAll(const Json& list, std::shared_ptr<T> (*read)(const Json&)) {
  std::vector<std::shared_ptr<T>> all;
  for (const Json& entry : list.as_array())
    if (auto made = read(entry)) {
      for (int32_t* const place : {&made->PosX, &made->PosY})
        *place = std::clamp(*place, -rules::kFarthest, rules::kFarthest);
      all.push_back(std::move(made));
    }
  return all;
}

// Reads the defenders, but no more than the highest town hall allows.
std::vector<MapRawData::Hero> readDefenders(const Json& list) {
  size_t most = 0;
  for (const townhall_levelsTableItem& hall : ExcelData::Gettownhall_levelsDic())
    most = std::max(most, static_cast<size_t>(hall.DefenceAllHeroNum));
  const JsonArray& defenders = list.as_array();
  if (defenders.size() <= most) return readAll<HeroData>(list, &HeroDataHelper::FillFromBattleJson);
  Log::warning("A city has {} defenders. Only the first {} are used.", defenders.size(), most);
  return readAll<HeroData>(JsonArray(defenders.begin(), defenders.begin() + static_cast<std::ptrdiff_t>(most)),
      &HeroDataHelper::FillFromBattleJson);
}

}  // namespace

MapRawData::ItemRawData::ItemRawData(const Building& building)
    : ItemBuildData(building),
      ItemType(ItemKind::Build),
      X(building->PosX),
      Y(building->PosY),
      Level(building->level),
      TID(building->tid),
      ListID(building->ListID),
      guid(building->Guid) {}

MapRawData::ItemRawData::ItemRawData(const Hero& hero)
    : ItemHeroData(hero),
      ItemType(ItemKind::Hero),
      X(hero->PosX),
      Y(hero->PosY),
      Level(hero->Level),
      TID(BuildTID::ShenJiang),
      ListID(hero->ListID),
      guid(hero->GUID) {}

// --- Creation.

std::shared_ptr<MapRawData> MapRawData::EmptyData() {
  const auto city = std::make_shared<MapRawData>();
  city->MapName = "null";
  city->GridRawDatas = {{.Type = 0, .Width = 40, .Height = 40}, {.Type = 1, .Width = 20, .Height = 20}};
  return city;
}

std::shared_ptr<MapRawData> MapRawData::ParseFromLoginJsonData(std::vector<Building>& buildDataList,
    const std::vector<Hero>& inCityHeroDataList, const std::vector<Hero>& outCityHeroDataList) {
  placeGate(buildDataList);
  const std::shared_ptr<MapRawData> city = EmptyData();
  std::vector<ItemRawData>& inside = city->GridRawDatas[0].Items;
  for (const Building& building : buildDataList) inside.emplace_back(building);
  for (const Hero& hero : inCityHeroDataList) {
    const auto altar = std::make_shared<BuildingData>();
    altar->FillFromHeroData(hero);
    inside.push_back(onAltar(hero, altar));
    inside.back().TID.clear();
  }
  for (const Hero& hero : outCityHeroDataList) city->GridRawDatas[1].Items.emplace_back(hero);
  return city;
}

std::shared_ptr<MapRawData> MapRawData::FillFromSearchJson(
    const Json& building_data, const Json& hero_data, const Json* out_hero_data) {
  std::vector<Building> buildings = readAll<BuildingData>(building_data, &BuildHelper::BattleJsonDataToBuildingData);
  return ParseFromLoginJsonData(
      buildings, readDefenders(hero_data), out_hero_data ? readDefenders(*out_hero_data) : std::vector<Hero>());
}

// --- Changes.

std::vector<MapRawData::ItemRawData>& MapRawData::cityItems() {
  if (GridRawDatas.empty()) throw Error("The city data has no grids. Create it with EmptyData.");
  return GridRawDatas[0].Items;
}

void MapRawData::AddBuildingData(const Building& data) {
  cityItems().emplace_back(data);
  EventHelper::Do(BuildAddAndUpdateAction, data->CodeName, 1);
}

void MapRawData::AddHeroData(const Building& data) { cityItems().push_back(onAltar(data->AssocHeroData, data)); }

void MapRawData::UpdataBuildingData(const Building& data) {
  const auto item = std::ranges::find(cityItems(), data->Guid, &ItemRawData::guid);
  if (item != cityItems().end()) *item = ItemRawData(data);
  EventHelper::Do(BuildAddAndUpdateAction, data->CodeName, data->level);
  if (data->tid == BuildTID::TownHall) markUnlocked(data->level);
}

void MapRawData::UpBuildingDataByGuid(int64_t guid, const std::string& tid, int32_t nLevel) {
  const auto item = std::ranges::find(cityItems(), guid, &ItemRawData::guid);
  if (item == cityItems().end()) return;
  const Building building = item->ItemBuildData;
  building->UpBuildingData(tid, nLevel);
  *item = ItemRawData(building);
  EventHelper::Do(OnBuildUpLevel, guid, tid, nLevel);
}

void MapRawData::RemoveBuilding(int64_t buildID) {
  const auto isIt = [&](const ItemRawData& item) { return item.ItemType == ItemKind::Build && item.guid == buildID; };
  for (size_t left = std::erase_if(cityItems(), isIt); left > 0; --left) EventHelper::Do(ObstacleRemoveAction);
}

void MapRawData::RemoveHero(int64_t guid) {
  std::erase_if(cityItems(),
      [&](const ItemRawData& item) { return item.ItemType == ItemKind::BuildAssocHero && item.guid == guid; });
}

// Marks the categories of the shop in which a new level of the town hall unlocks buildings.
void MapRawData::markUnlocked(int32_t townHallLevel) const {
  constexpr std::array<std::string_view, 3> kCategories = {
      BuildBattleType::Resource, BuildBattleType::Defense, BuildBattleType::Function};
  for (const buildingsTableItem& row : ExcelData::GetbuildingsDic()) {
    if (row.Level != 1 || row.TownHallLevel != townHallLevel || row.Group == "SHENJIANG" || row.Group == "TownHall")
      continue;
    const auto category = std::ranges::find(kCategories, std::string_view(row.ShopCategory));
    if (category == kCategories.end()) continue;
    GameData::NewStatusData::Instance().AddNewStatus(
        GameData::NewStatusType::BuildUnlockType, static_cast<int32_t>(category - kCategories.begin()));
  }
}

// --- Queries.

template <class Predicate>
std::vector<MapRawData::Building> MapRawData::findAll(const Predicate& matches) const {
  std::vector<Building> found;
  if (GridRawDatas.size() < 2) return found;
  for (const ItemRawData& item : GridRawDatas[0].Items)
    if (item.ItemBuildData && matches(*item.ItemBuildData)) found.push_back(item.ItemBuildData);
  return found;
}

template <class Predicate>
MapRawData::Building MapRawData::findFirst(const Predicate& matches) const {
  if (GridRawDatas.size() < 2) return nullptr;
  for (const ItemRawData& item : GridRawDatas[0].Items)
    if (item.ItemBuildData && matches(*item.ItemBuildData)) return item.ItemBuildData;
  return nullptr;
}

MapRawData::Building MapRawData::GetByBuildID(int64_t buildID) const {
  return findFirst([&](const BuildingData& each) { return each.Guid == buildID; });
}
MapRawData::Building MapRawData::GetBuildingDataByBuildTID(std::string_view buildTID) const {
  return findFirst([&](const BuildingData& each) { return each.tid == buildTID; });
}
MapRawData::Building MapRawData::GetBuildingDataByBuildCodeName(std::string_view codeName) const {
  return findFirst([&](const BuildingData& each) { return each.CodeName == codeName; });
}
MapRawData::Building MapRawData::GetBuildingDatasByBuildTIDAndBuildLevel(std::string_view tid, int32_t level) const {
  return findFirst([&](const BuildingData& each) { return each.tid == tid && each.level == level; });
}

MapRawData::Building MapRawData::GetBuildingDatasByBuildTIDAndBuildLevel(
    std::string_view tid, int32_t level, std::string_view comparerOperator) const {
  const bool isAtMost = comparerOperator == ComparerOperator_LessOrEqual;
  if (!isAtMost && comparerOperator != ComparerOperator_GreaterOrEqual && comparerOperator != ComparerOperator_Equal)
    return nullptr;
  if (comparerOperator == ComparerOperator_Equal) return GetBuildingDatasByBuildTIDAndBuildLevel(tid, level);
  Building nearest;
  const auto distance = [&](const Building& each) { return isAtMost ? level - each->level : each->level - level; };
  for (const Building& each : GetBuildingDatasByBuildTID(tid))
    if (distance(each) >= 0 && (!nearest || distance(each) < distance(nearest))) nearest = each;
  return nearest;
}

int32_t MapRawData::GetBuildingNum(std::string_view buildTID) const {
  return static_cast<int32_t>(GetBuildingDatasByBuildTID(buildTID).size());
}
int32_t MapRawData::GetBuildingNumByNumType(std::string_view numType) const {
  const auto matches = [&](const BuildingData& each) {
    return each.BuildingType == BuildingDataType::Normal && each.staticBuild && each.staticBuild->NumType == numType;
  };
  return static_cast<int32_t>(findAll(matches).size());
}
int32_t MapRawData::GetDecorateNumByNumType(std::string_view listID) const {
  const auto matches = [&](const BuildingData& each) {
    return each.BuildingType == BuildingDataType::Decorate && each.ListID == listID;
  };
  return static_cast<int32_t>(findAll(matches).size());
}

std::vector<MapRawData::Building> MapRawData::GetBuildingDatas() const {
  return findAll([](const BuildingData&) { return true; });
}
std::vector<MapRawData::Building> MapRawData::GetBuildingDatas(
    BuildingDataType buildingDataType, ItemRawData::Type type) const {
  std::vector<Building> found;
  if (GridRawDatas.size() < 2) return found;
  for (const ItemRawData& item : GridRawDatas[0].Items)
    if (item.ItemType == type && item.ItemBuildData && item.ItemBuildData->BuildingType == buildingDataType)
      found.push_back(item.ItemBuildData);
  return found;
}
std::vector<MapRawData::Building> MapRawData::GetBuildingDatasByBuildTID(std::string_view buildTID) const {
  return findAll([&](const BuildingData& each) { return each.tid == buildTID; });
}
std::vector<MapRawData::Building> MapRawData::GetBuildingDatasByBuildCodeName(std::string_view codeName) const {
  return findAll([&](const BuildingData& each) { return each.CodeName == codeName; });
}

std::vector<MapRawData::Hero> MapRawData::findHeroes(size_t grid, ItemRawData::Type type) const {
  std::vector<Hero> found;
  if (GridRawDatas.size() < 2) return found;
  for (const ItemRawData& item : GridRawDatas[grid].Items)
    if (item.ItemType == type && item.ItemHeroData) found.push_back(item.ItemHeroData);
  return found;
}
std::vector<MapRawData::Hero> MapRawData::GetInCityHeroDataList() const {
  return findHeroes(0, ItemKind::BuildAssocHero);
}
std::vector<MapRawData::Hero> MapRawData::GetOutCityHeroDataList() const { return findHeroes(1, ItemKind::Hero); }

const EnumTable<MapRawData::ItemRawData::Type> kType = Members<MapRawData::ItemRawData::Type::Hero,
    MapRawData::ItemRawData::Type::Build, MapRawData::ItemRawData::Type::BuildAssocHero>{};

const MemberTable<MapRawData::ItemRawData> kItemRawData = Members<&MapRawData::ItemRawData::ItemHeroData,
    &MapRawData::ItemRawData::ItemBuildData, &MapRawData::ItemRawData::ItemType, &MapRawData::ItemRawData::X,
    &MapRawData::ItemRawData::Y, &MapRawData::ItemRawData::Level, &MapRawData::ItemRawData::TID,
    &MapRawData::ItemRawData::ListID, &MapRawData::ItemRawData::ID, &MapRawData::ItemRawData::guid>{};

const MemberTable<MapRawData::GridRawData> kGridRawData = Members<&MapRawData::GridRawData::Type,
    &MapRawData::GridRawData::Width, &MapRawData::GridRawData::Height, &MapRawData::GridRawData::Items>{};

const MemberTable<MapRawData> kMapRawData = Members<&MapRawData::GatePosX, &MapRawData::GatePosY,
    &MapRawData::GateRuinPosX, &MapRawData::GateRuinPosY, &MapRawData::ComparerOperator_GreaterOrEqual,
    &MapRawData::ComparerOperator_Equal, &MapRawData::ComparerOperator_LessOrEqual, &MapRawData::MapName,
    &MapRawData::GridRawDatas, &MapRawData::BuildAddAndUpdateAction, &MapRawData::ObstacleRemoveAction,
    &MapRawData::OnBuildUpLevel, &MapRawData::ParseFromLoginJsonData, &MapRawData::FillFromSearchJson,
    &MapRawData::EmptyData, &MapRawData::AddBuildingData, &MapRawData::AddHeroData, &MapRawData::UpdataBuildingData,
    &MapRawData::UpBuildingDataByGuid, &MapRawData::RemoveBuilding, &MapRawData::RemoveHero, &MapRawData::GetByBuildID,
    &MapRawData::GetBuildingDataByGUID, &MapRawData::GetBuildingDataByBuildTID,
    &MapRawData::GetBuildingDataByBuildCodeName,
    taking<std::string_view, int32_t>(&MapRawData::GetBuildingDatasByBuildTIDAndBuildLevel),
    taking<std::string_view, int32_t, std::string_view>(&MapRawData::GetBuildingDatasByBuildTIDAndBuildLevel),
    &MapRawData::GetTownHall, &MapRawData::GetKingdom, &MapRawData::GetTrainHero, &MapRawData::GetChengmen,
    &MapRawData::GetKeJiSuo, &MapRawData::GetArena, &MapRawData::GetLegion, &MapRawData::GetBuildingNum,
    &MapRawData::GetBuildingNumByNumType, &MapRawData::GetDecorateNumByNumType, taking<>(&MapRawData::GetBuildingDatas),
    taking<BuildingDataType, MapRawData::ItemRawData::Type>(&MapRawData::GetBuildingDatas),
    &MapRawData::GetBuildingDatasByBuildTID, &MapRawData::GetBuildingDatasByBuildCodeName,
    &MapRawData::GetInCityHeroDataList, &MapRawData::GetOutCityHeroDataList>{};

}  // namespace Ostra
