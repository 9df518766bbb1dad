#include "assets/AssetItemManagers.h"
#include "core/EventHelper.h"
#include "core/GameConfigManager.h"
#include "core/Stopwatch.h"
#include "ground/BuildingLookup.h"
#include "ground/CurrentScene.h"
#include "ground/GameMapData.h"
#include "ground/GameSceneHelper.h"
#include "ground/Gates.h"
#include "ground/GridQueries.h"
#include "state/BattleHooks.h"

// GameSceneHelper: creates the ground from a map-grid file, lists the buildings of a city, and clears both at the end.
namespace Ostra {

using MapGridEdit::GameMapData;
using MapGridEdit::GameMapDataInfo;
using MapGridEdit::MapGridType;

namespace {

// Waits for the next frame if the time budget of the current frame is used up.
struct FrameBudget : StopwatchItem {
  FrameBudget() : StopwatchItem(StopwatchUseType::OneFrame, true) {}
  Routine check() {
    if (!CheckTimeOver()) co_return;
    co_await nextFrame();
    ResetAndStart();
  }
};

// The effect of a cell type on path finding and on the deployment of troops.
struct CellTypeRules {
  PassGridType gridType = PassGridType::CANPASS;
  bool isObstacle = false, allowsTroops = true;
  int32_t cost = GlobalData::emptyWeight;
};

CellTypeRules obstacle(PassGridType type, int32_t cost) {
  return {.gridType = type, .isObstacle = true, .allowsTroops = false, .cost = cost};
}

CellTypeRules rulesOf(const GameMapDataInfo& info) {
  switch (info.type) {
    case MapGridType::MAP_GRID_TYPE_BARRIER: return obstacle(PassGridType::NOTPASS, GlobalData::notPassWeight);
    case MapGridType::MAP_GRID_TYPE_JUMP: return obstacle(PassGridType::HIGHWALL, GlobalData::highWallWeight);
    case MapGridType::MAP_GRID_TYPE_PUT: return {PassGridType::CANPUT};
    case MapGridType::MAP_GRID_TYPE_CROSS:
      return {.gridType = PassGridType::STAIR, .allowsTroops = false, .cost = GlobalData::emptyWeight + info.altitude};
    default: return {};
  }
}

Color32 colorOf(const GridInfo& cell) {
  const int isWall = cell.gridType == PassGridType::HIGHWALL ? 255 : 0;
  if (cell.gridHeight == 0) return {255, isWall, 0};
  if (cell.gridHeight == 6) return {0, isWall, 255};
  return {0, 255, 0};
}

// Throws if the map has too many cells, or if the data of some cells are missing.
void checkSize(const GameMapData& data) {
  const int64_t count = int64_t{data.SizeW} * data.SizeH;
  if (data.SizeW < 0 || data.SizeH < 0 || data.SizeW > Ground::kMostCells || data.SizeH > Ground::kMostCells)
    throw Error("The map grid {} has {} x {} cells: at most {} x {} fit", data.MapGridInfoName, data.SizeH, data.SizeW,
        Ground::kMostCells, Ground::kMostCells);
  if (std::ssize(data.MapInfoList) < count)
    throw Error("The map grid {} has {} entries for {} cells", data.MapGridInfoName, data.MapInfoList.size(), count);
}

}  // namespace

void Ground::resize(int32_t width, int32_t height) {
  Grid_X = width;
  Grid_Y = height;
  MiniGrid_X = 2 * width;
  MiniGrid_Y = 2 * height;
  GridArray.resize(Grid_X, Grid_Y);
  MiniArray.resize(MiniGrid_X, MiniGrid_Y);
  mmMatrix.fill(0);  // clears the costs of the previous map, which may have been larger
  tempListGrid.clear();
  texture = std::make_shared<Texture>(std::max(Grid_X, 1), std::max(Grid_Y, 1));
}

void Ground::setWeight(const GridInfo& cell, uint8_t weight) {
  if (cell.gridType == PassGridType::NOTPASS) weight = GlobalData::noWalkableWeight;
  if (cell.gridType == PassGridType::HIGHWALL) weight = GlobalData::highWallWeight;
  mmMatrix.setQuarters(cell.PX, cell.PY, weight);
}

void Ground::buildCell(int32_t x, int32_t y, GameMapDataInfo info) {
  info.altitude = std::clamp<int32_t>(info.altitude, 0, MapGridEdit::MapGridAltitude::MAP_GRID_ALTITUDE_10);
  const CellTypeRules kind = rulesOf(info);
  GridInfo& cell = GridArray(x, y) = {};
  cell.PX = x;
  cell.PY = y;
  cell.GridPosition = vec2(x, y);
  cell.gridType = kind.gridType;
  cell.gridHeight = info.altitude;
  cell.IsObstacle = kind.isObstacle;
  cell.IsAllowTroop = kind.allowsTroops;
  cell.cost = kind.cost;

  for (const ivec2 at :
      {ivec2(2 * x, 2 * y), ivec2(2 * x, 2 * y + 1), ivec2(2 * x + 1, 2 * y), ivec2(2 * x + 1, 2 * y + 1)})
    MiniArray(at.x, at.y) = {at.x, at.y, kind.isObstacle, &cell};
  GridQueries::SetMatrix(cell, static_cast<uint8_t>(kind.cost));
}

void Ground::paint() {
  std::vector<uint8_t>& pixels = texture->edit();
  for (const GridInfo& cell : GridArray) {
    const Color32 color = colorOf(cell);
    uint8_t* pixel =
        &pixels[4 * (static_cast<size_t>(cell.PY) * static_cast<size_t>(Grid_X) + static_cast<size_t>(cell.PX))];
    pixel[0] = color.r;
    pixel[1] = color.g;
    pixel[2] = color.b;
    pixel[3] = color.a;
  }
}

Routine GameSceneHelper::Init(
    std::string mapGridInfoName, std::shared_ptr<MapRawData> mapRawData, Callback<> onFinished) {
  const Ref<GameSceneHelper> self(this);  // the scene may end while this routine waits
  Gates::IsCanPutAllLayer1(false);
  Gates::IsHasGate(false);
  FrameBudget budget;
  co_await readMapData(std::move(mapGridInfoName));
  co_await budget.check();
  if (!self) co_return;

  Ground& ground = Ostra::ground();
  ground.resize(ground.mapData->SizeH, ground.mapData->SizeW);
  std::ranges::fill(ground.tempGate, 0);
  ground.BuildingList.clear();
  Gates::CleanStaticData();
  if (mapRawData) {
    const auto& grids = mapRawData->GridRawDatas;
    if (grids.empty()) throw Error("The city {} has no grid", mapRawData->MapName);
    if (grids.size() > 1) {
      ground.OutSideGrid_X = grids[1].Height;
      ground.OutSideGrid_Y = grids[1].Width;
    }
    addBuildByRawDataItems(grids[0].Items);
  }
  co_await budget.check();

  if (self) co_await initMapGridInfos();
  if (!self) co_return;
  battleHooks().clearField();
  InitMapCells();
  ReMapCenter(ground.Grid_X, ground.Grid_Y);
  EventHelper::Do(onFinished);
  co_await nextFrame();
}

// If the file is missing or can't be used, leaves the ground without cells.
Routine GameSceneHelper::readMapData(std::string mapGridInfoName) {
  const auto data = std::make_shared<GameMapData>();
  ground().mapData = data;
  if (mapGridInfoName.empty()) co_return;
  const auto file = AssetItemManager_JsonData::Instance().GetAssetItem(mapGridInfoName);
  if (!file) co_return;
  co_await GameMapData::ParseFromJsonString(mapGridInfoName, file->text(), data);
  try {
    checkSize(*data);
  } catch (const std::exception& error) {
    EventHelper::DoException(error);
    ground().mapData = std::make_shared<GameMapData>();
  }
}

Routine GameSceneHelper::initMapGridInfos() {
  FrameBudget budget;
  globalData().initGame();
  Ground& ground = Ostra::ground();
  const std::shared_ptr<GameMapData> data = ground.mapData;
  for (int32_t x = 0; x < ground.Grid_X; ++x) {
    for (int32_t y = 0; y < ground.Grid_Y; ++y) ground.buildCell(x, y, data->cell(x, y));
    co_await budget.check();
  }
  globalData().clearPaths();
  ground.paint();
}

void GameSceneHelper::addBuildByRawDataItems(const std::vector<MapRawData::ItemRawData>& buildings) {
  // The ids in the file of a PVE stage are the same in each battle. New ids distinguish the buildings of different
  // battles. The stage editor keeps the ids, because it saves them again.
  const bool isNumberedAnew = CurrentScene::CurBattleType() == BattleType::PVE;
  int64_t id = isNumberedAnew ? BuildingLookup::newIds(std::ssize(buildings)) : 0;
  for (const MapRawData::ItemRawData& item : buildings) {
    if (!item.ItemBuildData) continue;
    if (isNumberedAnew) item.ItemBuildData->Guid = id++;
    ground().BuildingList[item.ItemBuildData->Guid] = item.ItemBuildData;
  }
}

void GameSceneHelper::OnLoad() {
  if (GameConfigManager::IsGameEditor()) return;
  InitCityHoldDrawerPutHero();
  InitCityHoldDrawer();
}

// Clears only the data of the loaded map. If the next scene has already created its ground, that ground stays.
void GameSceneHelper::onDestroyed() {
  if (const Ref<GameSceneHelper> other = Instance(); other && other != Ref(this)) return;
  Ground& ground = Ostra::ground();
  ground.GridArray = {};
  ground.MiniArray = {};
  ground.BuildingList.clear();
  ground.SelectBuilding = nullptr;
  ground.MapCenter = ground.outCenterTran = nullptr;
  ground.mapData = nullptr;
  ground.texture = nullptr;
  ground.chengmen_group = nullptr;
  ground.gateRuin_group = nullptr;
  ground.gateWall_group = nullptr;
  ground.tempListGrid.clear();
}

}  // namespace Ostra
