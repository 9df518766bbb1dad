#include "town/GameMapManager.h"

#include "assets/AssetItemManagers.h"
#include "assets/GameObjectPool.h"
#include "assets/ProgressItem_LoadAssetsAsync.h"
#include "camera/CameraMove.h"
#include "core/EventHelper.h"
#include "core/PersistentRoot.h"
#include "core/Stopwatch.h"
#include "ground/CurrentScene.h"
#include "ground/GameSceneHelper.h"
#include "ground/Gates.h"
#include "ground/PrefabLightmapData.h"
#include "heroes/HeroData.h"
#include "tables/unitTableItem.h"
#include "town/BuildingCombineManager.h"
#include "town/BuildingObjects.h"
#include "town/CityPeople.h"
#include "town/GateWall.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"
#include "units/CityUnitFactory.h"

namespace Ostra {

using enum GameMapManager::LoadMapStatus;

namespace {

GameObjectPool& maps() { return *GameObjectPoolManager::Instance().GetGameObjectPool(AssetType::MapPrefab); }

void addLightmaps(const Object& map) {
  if (const Ref<PrefabLightmapData> light = map.component<PrefabLightmapData>()) light->InitLightingmap();
}

}  // namespace

void GameMapManager::Load(Request request) {
  if (isLoad_) return EventHelper::DoException("GameMapManager未卸载就加载");
  if (request.mapName.empty()) return EventHelper::DoException("加载地图为空");
  isLoad_ = true;
  status_ = None;
  request_ = std::move(request);
  loading_ = GameObject_DonotDestroyOnLoadScript::Instance().start(load());
}

// Reports the progress of loading: all statuses after the current one, up to `status`, in order.
void GameMapManager::advanceTo(LoadMapStatus status) {
  while (status_ < status) {
    status_ = static_cast<LoadMapStatus>(static_cast<int>(status_) + 1);
    EventHelper::Do(request_.onLoadProgressChange, static_cast<float>(status_) / static_cast<float>(End));
  }
}

Routine GameMapManager::load() {
  co_await nextFrame();  // the caller continues before the map is loaded
  advanceTo(LoadAsesting);
  const auto assets = std::make_shared<ProgressItem_LoadAssetsAsync>(neededAssets());
  assets->Start(true);
  co_await until([assets] { return assets->Status() >= Progress::ProgressItemStatus::Finished; });

  advanceTo(LoadMaping);
  co_await loadGround();
  if (!Root) co_return;  // the scene has ended
  advanceTo(CreateBuildAndHeroing);
  co_await createBuildings();
  advanceTo(CombineBuilding);
  co_await combineBuildings();
  advanceTo(End);
  EventHelper::Do(request_.onLoadFinished);
}

std::vector<NeedLoadAssetsItem> GameMapManager::neededAssets() const {
  std::vector<std::string> buildings, heroes, walls, units = {"unit_nancunmin", "unit_nvcunmin"};
  if (request_.mapRawData) {
    for (const MapRawData::Building& each : request_.mapRawData->GetBuildingDatas()) {
      buildings.push_back(each->model);
      if (each->tid == BuildTID::GATE && CurrentScene::IsBattleScene())
        buildings.emplace_back(BuildingObjects::kBrokenGate);
      if (const unitTableItem* const soldier = CityUnitFactory::SummonedBy(*each)) units.emplace_back(soldier->Model);
    }
    for (const MapRawData::Hero& each : request_.mapRawData->GetInCityHeroDataList()) heroes.push_back(each->Model);
  }
  if (!request_.wallTextureName.empty()) walls.push_back(request_.wallTextureName);
  return {{.AssetType = AssetType::MapPrefab, .FileNames = {request_.mapName}},
      {.AssetType = AssetType::WallTexture, .FileNames = walls},
      {.AssetType = AssetType::BuildModel, .FileNames = buildings},
      {.AssetType = AssetType::HeroModel, .FileNames = heroes},
      {.AssetType = AssetType::UnitModel, .FileNames = units}};
}

Routine GameMapManager::loadGround() {
  constexpr const char* kRoot = "City/MapRoot";
  const Ref<Object> root = instantiate(*loadResource<Template>(kRoot));
  Root = root->component<GameMapRoot>();
  co_await Root->GameScene->Init(request_.mapGridInfoName, request_.mapRawData);
  if (!Root) co_return;

  if (const Ref<Object> map = maps().OutPool(request_.mapName)) {
    map->setActive(true);
    map->setParent(Root->MapRoot);
    MapScript = map->component<Ostra::MapScript>();
    addLightmaps(*map);
    if (MapScript) GameObject_DonotDestroyOnLoadScript::Instance().start(MapScript->Init());
  }
  if (!MapScript) Log::error("地图脚本丢失: {}", request_.mapName);
  if (MapScript && MapScript->GatePlaces) Root->GameScene->InitGateHeroPoints(MapScript->GatePlaces);
  if (const Ref<CameraMove> camera = CameraMove::Instance()) camera->Init(MapScript ? &MapScript->object() : nullptr);
}

Routine GameMapManager::createBuildings() {
  StopwatchItem budget(StopwatchUseType::OneFrame, true);
  if (request_.mapRawData)
    for (const MapRawData::Building& each : request_.mapRawData->GetBuildingDatas()) {
      BuildingObjects::CreateBuilding(each, true);
      if (!budget.CheckTimeOver()) continue;
      co_await nextFrame();
      budget.ResetAndStart();
    }
  if (const Ref<IGateWall> walls = Gates::GateWallGroup()) static_cast<GateWall&>(*walls).CheckGateWallUnlock();
  if (request_.mapRawData && request_.mapRawData->GetTownHall() && CurrentScene::IsCityScene())
    CityPeople::AddVillagers();
  if (const Ref<CameraMove> camera = CameraMove::Instance(); camera && CurrentScene::IsCityScene())
    camera->UpdateBattleStage();
}

Routine GameMapManager::combineBuildings() {
  BuildingCombineManager& manager = BuildingCombineManager::Instance();
  manager.Clear();
  OrderedMap<std::string, BuildingCombineManager::NeedCombine> models;
  if (request_.mapRawData)
    for (const MapRawData::Building& each : request_.mapRawData->GetBuildingDatas()) {
      if (each->tid == BuildTID::ShenJiang || !each->buildingInfo) continue;
      BuildingCombineManager::NeedCombine& kind = models[each->model];
      kind.Model = each->model;
      kind.GuidList.push_back(each->Guid);
      kind.BuildGoList.push_back(&each->buildingInfo->object());
    }
  std::vector<BuildingCombineManager::NeedCombine> kinds;
  for (const auto& [model, kind] : models) kinds.push_back(kind);
  co_await manager.CombineBuildings(std::move(kinds), {});
}

void GameMapManager::ShowCityWall(bool isWhole) {
  Gates::IsHasGate(isWhole);
  if (!MapScript) return;
  if (isWhole && MapScript->CityWallCompleteScript) MapScript->CityWallCompleteScript->Init();
  if (isWhole)
    Gates::ChengmenGroup(MapScript->CityWallCompleteScript);
  else
    Gates::GateRuinGroup(MapScript->CityWallRuinScript);
  const std::string& name = request_.wallTextureName;
  const bool hasTexture = isWhole && !name.empty();
  MapScript->SetCityWallActive(
      isWhole, hasTexture ? AssetItemManager_WallTexture::Instance().GetAssetItem(name) : nullptr);
}

void GameMapManager::ChangeWallTexture(const std::string& name) {
  request_.wallTextureName = name;
  if (Gates::IsHasGate()) ShowCityWall(true);
}

void GameMapManager::placeHall() {
  constexpr vec3 kPlace{-165.4f, 0, 0};
  const Ref<Object> hall = Root ? maps().OutPool("Internal") : nullptr;
  if (!hall) return;
  hall->setActive(true);
  hall->setParent(Root->MapRoot);
  hall->transform.setLocalPosition(kPlace);
  InternalMapScript = hall->component<Ostra::MapScript>();
  if (!InternalMapScript) Log::error("内政厅地图脚本丢失");
  addLightmaps(*hall);
}

// If the town hall fails to load, the city opens without it.
Routine GameMapManager::LoadInternalMap(Callback<> onFinished) {
  try {
    placeHall();
    if (InternalMapScript) co_await InternalMapScript->Init();
  } catch (const std::exception& fault) {
    Log::error("The city opens without the town hall, which can't be loaded: {}", fault.what());
    screens().Alert("error", fault.what());
  }
  EventHelper::Do(onFinished);
}

void GameMapManager::Dispose() {
  if (!std::exchange(isLoad_, false)) return EventHelper::DoException("GameMapManager未加载就卸载");
  loading_.stop();
  for (Ref<Ostra::MapScript>* map : {&MapScript, &InternalMapScript})
    if (const Ref<Ostra::MapScript> held = std::exchange(*map, nullptr)) maps().InPool(&held->object());
  if (Root) destroy(&Root->object());
  Root = nullptr;
  request_ = {};
}

// For scenes of the script module that show a city. They must call Dispose when they end.
const MemberTable<GameMapManager> kGameMapManager =
    Members<&GameMapManager::Instance, &GameMapManager::Dispose, &GameMapManager::IsLoad, &GameMapManager::MapName,
        &GameMapManager::MapGridInfoName, &GameMapManager::WallTextureName, &GameMapManager::ShowCityWall,
        &GameMapManager::ChangeWallTexture, &GameMapManager::MapScript, &GameMapManager::InternalMapScript>{};

}  // namespace Ostra
