#include "town/BuildingObjects.h"

#include "assets/AssetItemManager_Models.h"
#include "assets/AssetItemManagers.h"
#include "buildings/BuildGroups.h"
#include "core/OstraUtil.h"
#include "core/WEFTHelper.h"
#include "ground/BuildingLookup.h"
#include "ground/CurrentScene.h"
#include "ground/GameSceneHelper.h"
#include "ground/Gates.h"
#include "ground/GridQueries.h"
#include "ground/UserData.h"
#include "heroes/HeroData.h"
#include "tables/ClanBuildTableItem.h"
#include "tables/ExcelData.h"
#include "tables/MonsterBuildTableItem.h"
#include "tables/TableHelper.h"
#include "tables/buildingsTableItem.h"
#include "tables/decoratesTableItem.h"
#include "tables/obstaclesTableItem.h"
#include "town/BuildingAccessoryCtrl.h"
#include "town/BuildingBuildCtrl.h"
#include "town/BuildingCombineManager.h"
#include "town/EngineBuilding.h"
#include "town/GameMapManager.h"
#include "town/UnitBindingPoint.h"

namespace Ostra {

namespace {

ivec2 cellOf(const std::string& key) {
  const size_t at = key.find('@');
  if (at == std::string::npos) throw Error("'{}' isn't the key of a cell. Use a key such as 12@7.", key);
  return {std::stoi(key.substr(0, at)), std::stoi(key.substr(at + 1))};
}

bool isClanScene() { return CurrentScene::scene_status() == KvLib::GameSceneType::ClanScene; }

// Sets the position of a building, at the height of the ground below its middle. Buildings of a clan have fixed
// positions. If the cell is outside the grid, does nothing.
void place(Object& building, const BuildingData& record, const GridInfo& cell) {
  if (const ClanBuildTableItem* const row = record.ClanBuildTable; row && isClanScene())
    return building.transform.setLocalPosition({row->LocationX, row->LocationY, row->LocationZ});
  if (!GridQueries::IsInBuildArea(cell)) return;
  const Ground& ground = Ostra::ground();
  const int32_t x = std::min(cell.PX + record.gridW / 2, ground.GridArray.width() - 1);
  const int32_t y = std::min(cell.PY + record.gridH / 2, ground.GridArray.height() - 1);
  building.transform.setPosition(
      ground.MapCenter->transform.position() + vec3(cell.PX, ground.GridArray(x, y).gridHeight, cell.PY));
}

Ref<Object> addPart(Ref<Object> parent, const char* name, bool isScaleOne = true) {
  return WEFTHelper::AddChild(parent, AssetItemManager_ScenePrefab::Instance().GetAssetItem(name), isScaleOne);
}

// Adds an object with the component T, such as BuildingBuildCtrl, beside the building's model. Its scale depends on the
// size of the building.
template <class T>
Ref<T> addControl(const BuildingInfo& building, const char* name) {
  constexpr float kModelWidth = 12, kGateWall = 0.25f, kGate = 0.8f;
  const std::string tid = building.GetTID();
  const float scale = tid == BuildTID::GATEWALL ? kGateWall
                      : tid == BuildTID::GATE   ? kGate
                      : isClanScene()           ? static_cast<float>(building.data->BuildingH) / kModelWidth
                                                : static_cast<float>(building.data->gridW) / kModelWidth;
  const Ref<Object> control = addPart(&building.object(), name);
  if (building.Build) control->transform.setLocalPosition(building.Build->transform.localPosition());
  control->transform.setLocalScale(vec3(scale));
  return OstraUtil::TouchComponent<T>(control);
}

// Replaces the mesh of an obstacle by the mesh for this variant of the map, for example a white tree in snow.
void useMeshOfMapVariant(const Object& made, const std::string& model) {
  const Ref<MapScript> map = GameMapManager::Instance().MapScript;
  const Ref<Object> look = map && map->Obstacles ? map->Obstacles->child(model) : nullptr;
  if (look) made.componentBelow<MeshRenderer>(Search::All)->mesh = look->component<MeshRenderer>()->mesh;
}

// Adds the model of the broken gate. It is visible while the wall collapses.
void prepareBrokenGate(const BuildingInfo& gate) {
  const Ref<MapScript> map = GameMapManager::Instance().MapScript;
  const Ref<CityWallCompleteScript> wall = map ? map->CityWallCompleteScript : nullptr;
  const auto model = AssetItemManager_BuildModel::Instance().GetAssetItem(BuildingObjects::kBrokenGate);
  if (!model) return Log::error("SetGateInfo  gate model is null ! {}", BuildingObjects::kBrokenGate);
  if (!wall || !gate.Build) return;
  const Ref<Object> place = makeObject("NoStaticBatching", &gate.object());
  place->transform.setLocalPosition(gate.Build->transform.localPosition());
  place->transform.setLocalAngles(gate.Build->transform.localAngles());
  const Ref<Object> broken = WEFTHelper::AddChild(place, model, false);
  broken->setActive(false);
  wall->OnDoorBreak = [body = gate.Build, broken] {
    if (body) body->setActive(false);
    if (broken) broken->setActive(true);
  };
  wall->OnDoorBreakFinished = [broken] {
    if (broken) broken->setActive(false);
  };
}

// Returns whether scripts find the building in `UserData::AITarget`.
bool isTarget(const BuildingData& record) {
  constexpr const char* kTomb = "tomb";
  return record.BuildingType == BuildingDataType::Normal && record.building_class != BuildBattleType::Wall &&
         record.building_class != kTomb;
}

int64_t listAndCreate(const std::shared_ptr<BuildingData>& record, const std::string& baseKey, int64_t guid) {
  record->Guid = guid ? guid : BuildingLookup::GetNewBuildingId();
  record->SetGridKey(baseKey.empty() ? GridQueries::GetBaseKey(record->gridW, record->gridH) : baseKey);
  record->is_new = 0;
  record->IsCreate = true;
  ground().BuildingList[record->Guid] = record;
  if (isTarget(*record)) UserData::Instance().AITarget[record->Guid] = record;
  BuildingObjects::CreateBuilding(record, false);
  return record->Guid;
}

template <class Row>
int64_t listAndCreate(const Row* row, BuildingDataType kind, const char* missing, const std::string& tid,
    const std::string& baseKey, int64_t guid) {
  if (row) return listAndCreate(std::make_shared<BuildingData>(tid, row->Level, kind), baseKey, guid);
  EventHelper::DoException(Error(fmt::runtime(missing), tid));
  return 0;
}

}  // namespace

Ref<BuildingInfo> BuildingObjects::CreateBuilding(const Record& data, bool is_building) {
  if (!data) {
    Log::error("Invalid data");
    return {};
  }
  if (data->tid == BuildTID::GATEWALL) return {};  // the gate wall is part of the map
  const auto model = AssetItemManager_BuildModel::Instance().GetAssetItem(data->model);
  const Ref<Object> made = model ? WEFTHelper::AddChild(GameSceneHelper::BuildRootTrans(), model, false) : nullptr;
  if (!made) {
    Log::error("obj2 is null ={}, {}", data->tid, data->model);
    return {};
  }
  made->name = "build_" + data->CodeName;
  useMeshOfMapVariant(*made, data->model);
  const Ref<BuildingInfo> building = made->add<BuildingInfo>();
  const ivec2 cell = cellOf(data->base_grid_key());
  building->gridInfo = GridQueries::GetGridInfo(cell.x, cell.y, true);
  building->A = cell.x;
  building->B = cell.y;
  building->GUID = data->Guid;
  building->SetData(data);
  building->SetGridSize(data->gridW, data->gridH, data->direction);
  place(*made, *data, *building->gridInfo);
  PlaceBeforeGate(*building);
  if (building->Build) {
    building->Build->transform.setLocalPosition(vec3(data->gridW, 0, data->gridH) * 0.5f);
    // The position of overlays, such as bubbles.
    makeObject("Blood", building->Build)
        ->transform.setLocalPosition({0, 1 + 0.6f * static_cast<float>(data->gridW), 0});
  }
  made->add<EngineBuilding>();
  InitBuildingComponent(*building);
  if (is_building) building->setBuilding();
  if (data->staticObstacles) Gates::SetGateWallUnlockState(data->staticObstacles->build_level);
  if (data->tid == BuildTID::GATE || data->tid == BuildTID::GATE_RUIN)
    GameMapManager::Instance().ShowCityWall(data->tid == BuildTID::GATE);
  if (data->tid == BuildTID::GATE && CurrentScene::IsBattleScene()) prepareBrokenGate(*building);
  return building;
}

int64_t BuildingObjects::CreateBuilding(const std::string& tid, const std::string& baseKey, int64_t guid) {
  return listAndCreate(TableHelper::GetBuildByTIDLevel(tid, 1), BuildingDataType::Normal,
      "BuildTableItem tid {} not found.", tid, baseKey, guid);
}
int64_t BuildingObjects::CreateMonsterBuilding(const std::string& listId, const std::string& baseKey, int64_t guid) {
  const MonsterBuildTableItem* const row = ExcelData::GetMonsterBuildTableItem(listId);
  if (!row) {
    EventHelper::DoException(Error("The table MonsterBuild has no row {}", listId));
    return 0;
  }
  const auto record = std::make_shared<BuildingData>();
  record->UpMonsterBuildingData(*row);
  return listAndCreate(record, baseKey, guid);
}
int64_t BuildingObjects::CreateObstacle(const std::string& tid, const std::string& baseKey, int64_t guid) {
  return listAndCreate(TableHelper::GetObstacleByTID(tid), BuildingDataType::Obstacles,
      "BuildTableItem tid {} not found.", tid, baseKey, guid);
}
int64_t BuildingObjects::CreateDecorate(const std::string& tid, const std::string& baseKey, int64_t guid) {
  return listAndCreate(TableHelper::GetDecorateByTID(tid), BuildingDataType::Decorate,
      "DecorateTableItem tid {} not found.", tid, baseKey, guid);
}

Ref<BuildingInfo> BuildingObjects::RemoveBuilding(int64_t guid) {
  const Ref<BuildingInfo> building = Get(guid);
  if (building) building->unSetBuilding();
  ground().BuildingList.erase(guid);
  UserData::Instance().AITarget.erase(guid);
  return building;
}

int64_t BuildingObjects::GetHeroBuildingId(int64_t hero_guid) {
  int64_t found = 0;
  for (const auto& [guid, record] : ground().BuildingList)
    if (record->AssociateHeroKey == hero_guid) found = guid;
  return found;
}

Ref<BuildingInfo> BuildingObjects::Get(int64_t guid) {
  const Record* const record = ground().BuildingList.find(guid);
  return record ? (*record)->buildingInfo : nullptr;
}

void BuildingObjects::discard(Ref<BuildingInfo> info) {
  BuildingCombineManager::Instance().RemoveBuilding(info->data->Guid, info->data->model);
  RemoveBuilding(info->GUID);
  info->object().setActive(false);
  destroy(&info->object());
}

void BuildingObjects::moveTo(BuildingInfo& building, std::shared_ptr<GridInfo> cell) {
  building.gridInfo = std::move(cell);
  building.transform().setLocalPosition({building.gridInfo->GridPosition.x, 0, building.gridInfo->GridPosition.y});
}

void BuildingObjects::putBack(BuildingInfo& building) {
  moveTo(building, GridQueries::GetGridInfo(building.data->PosX, building.data->PosY, true));
  PlaceBeforeGate(building);
}

// Heroes of the second defence lineup store the number of their position before the gate. For all other heroes, the
// position depends on the cell of the altar. A hero in the gate's passage leaves it only for a battle.
void BuildingObjects::PlaceBeforeGate(BuildingInfo& altar) {
  const std::shared_ptr<HeroData>& hero = altar.data->AssocHeroData;
  const Ref<GameSceneHelper> helper = GameSceneHelper::Instance();
  if (!hero || !helper) return;
  const bool staysInside = CurrentScene::IsCityScene() && GridQueries::IsInBuildArea(*altar.gridInfo);
  const int32_t nearest = staysInside ? -1 : helper->GetGateHeroPointIndex(*altar.gridInfo);
  PlaceBeforeGate(altar, hero->defense2Status == 1 ? hero->FormationIndex() : nearest);
}

void BuildingObjects::PlaceBeforeGate(BuildingInfo& altar, int32_t index) {
  altar.ShenjiangIndex = index;
  if (index < 1) return;
  const vec3 place = GameSceneHelper::Instance()->GetGateHeroPointPos(index);
  altar.transform().setPosition(place);
  altar.gridInfo = GridQueries::GetGridInfoByWorldPos(place + vec3(0.5f, 0, 0.5f));
}

void BuildingObjects::InitBuildingComponent(BuildingInfo& building) {
  if (!CurrentScene::IsCityScene() && !isClanScene()) {
    building.BuildAccessoryCtrl = OstraUtil::TouchComponent<BuildingAccessoryCtrl>(&building.object());
    if (const auto points = building.object().componentBelow<UnitBindingPoint>(Search::All))
      building.BuildAccessoryCtrl->EffectPos = points->FootPoint;
    return checkBuildBuff(building.data);
  }
  building.BuildCtrl = addControl<BuildingBuildCtrl>(building, "BuildEditor/BuildingBuildCtrl");
  building.BuildAccessoryCtrl = addControl<BuildingAccessoryCtrl>(building, "BuildEditor/BuildingAccessoryCtrl");
}

void BuildingObjects::checkBuildBuff(const Record& data) {
  if (!data || !data->buildingInfo || !data->buildingInfo->BuildAccessoryCtrl) return;
  std::vector<std::string> effects;
  for (const auto& [type, buff] : data->BuffList)
    if (buff.IsStillWork()) effects.push_back(buff.LoopEffectsName);
  data->buildingInfo->BuildAccessoryCtrl->RefreshBuffList(effects);
}

void BuildingObjects::ShowBuildEditStateFloor(Ref<Object> target, int32_t gridW, int32_t gridH, BuildGridColor color) {
  constexpr const char* kName = "BuildEditStateFloor";
  const Ref<Object> buildings = GameSceneHelper::BuildRootTrans();
  if (!CurrentScene::IsCityScene() || !buildings) return;
  Ref<Object> floor = buildings->child(kName);
  if (!floor && color == BuildGridColor::empty) return;
  if (!floor) floor = addPart(buildings, "BuildEditor/BuildEditStateFloor");
  floor->name = kName;
  if (const auto script = floor->component<BuildEditStateFloorScript>()) script->Show(target, gridW, gridH, color);
}

}  // namespace Ostra
