#include "ground/GridQueries.h"

#include "core/GameConfigManager.h"
#include "core/LogConsole.h"
#include "core/OstraUtil.h"
#include "ground/CurrentScene.h"
#include "ground/Gates.h"
#include "ground/IBreach.h"
#include "objects/Layers.h"
#include "physics/Queries.h"
#include "rules/Ground.h"
#include "state/BattleHooks.h"

namespace Ostra {

std::string gridKey(int32_t x, int32_t y) { return fmt::format("{}@{}", x, y); }

MiniGridInfo* GridInfo::quarter(int32_t right, int32_t up) const {
  return ground().MiniArray.find(2 * PX + right, 2 * PY + up);
}

vec3 GridQueries::GetSceneCenter() {
  const Ground& ground = Ostra::ground();
  return ground.MapCenter->transform.position() + vec3(ground.Grid_X, 0, ground.Grid_Y) * 0.5f;
}

float GridQueries::SceneHeight() { return ground().MapCenter->transform.position().y; }

void GridQueries::SetMatrix(const GridInfo& gridInfo, uint8_t weight, uint8_t) {
  if (!IsInBuildArea(gridInfo)) return;
  ground().setWeight(gridInfo, weight);
}

void GridQueries::SetMiniGridWeight(int32_t gx, int32_t gy, int32_t miniX, int32_t miniY, uint8_t w) {
  Ground& ground = Ostra::ground();
  const MiniGridInfo* mini = ground.MiniArray.find(miniX, miniY);
  if (!mini || gx != miniX / 2 || gy != miniY / 2 || mini->gridInfo->IsObstacle || mini->IsObstacle) return;
  ground.mmMatrix.set(miniX, miniY, w);
}

bool GridQueries::IsLevelGround(int32_t x, int32_t y, int32_t gridWidth, int32_t gridHeight) {
  return rules::isLevelGround(x, y, gridWidth, gridHeight, [](int32_t px, int32_t py) -> rules::TerrainCell {
    const GridInfo* const cell = ground().GridArray.find(px, py);
    if (!cell) return {};
    return {cell->gridType == PassGridType::CANPASS, cell->gridHeight};
  });
}

namespace {

vec2 horizontal(vec3 point) { return {point.x, point.z}; }

// Creates a cell outside the grid, which belongs to the caller.
std::shared_ptr<GridInfo> makeDetached(int32_t x, int32_t y) {
  auto cell = std::make_shared<GridInfo>();
  cell->PX = x;
  cell->PY = y;
  cell->GridPosition = vec2(x, y);
  cell->isBuild = true;
  return cell;
}

int32_t nearestIndex(float coordinate, int32_t count) {
  if (count == 0) throw Error("The ground has no cells");
  return std::clamp(toInt(coordinate), 0, count - 1);
}

// Rounds down. But a whole negative number becomes the next lower number: -2 becomes -3.
int32_t cellBelow(float coordinate) { return toInt(coordinate < 0 ? coordinate - 1 : coordinate); }

int32_t roundHalfToEven(float value) { return toInt(std::nearbyint(value)); }

}  // namespace

int32_t GridQueries::FloatToInt(float tx) {
  constexpr float kNear = 0.001f, kWholeBeyond = 1 << 23;
  if (!(std::abs(tx) < kWholeBeyond)) return toInt(tx);
  const auto whole = static_cast<int32_t>(tx);
  const auto rounded = static_cast<float>(whole);
  if (tx > 0) return rounded + 1 - tx <= kNear ? whole + 1 : whole;
  return tx - rounded + 1 <= kNear ? whole - 1 : whole;
}

vec3 GridQueries::GetGridPos(vec3 worldPos) { return worldPos - ground().MapCenter->transform.position(); }

GridInfo* GridQueries::GameCoordinateToGridInfo(vec2 gameCoordinate) {
  return ground().GridArray.find(FloatToInt(gameCoordinate.x), FloatToInt(gameCoordinate.y));
}

GridInfo* GridQueries::WorldCoordinateToGridInfo(vec2 worldCoordinate) {
  return GameCoordinateToGridInfo(WorldToGameCoordinate(worldCoordinate));
}

GridInfo* GridQueries::GetGridInfo(vec3 worldPos) { return WorldCoordinateToGridInfo(horizontal(worldPos)); }

std::shared_ptr<GridInfo> GridQueries::GetGridInfo(int32_t x, int32_t y, bool autoCreate) {
  const auto& cells = ground().GridArray;
  if (cells.contains(x, y)) return cells.share(x, y);
  return autoCreate ? makeDetached(x, y) : nullptr;
}

std::shared_ptr<GridInfo> GridQueries::GetGridInfoByWorldPos(vec3 pos) {
  const vec3 v = GetGridPos(pos);
  return GetGridInfo(cellBelow(v.x), cellBelow(v.z), true);
}

std::shared_ptr<GridInfo> GridQueries::GetCurrentGridInfo(vec2 movePosition) {
  if (const GridInfo* cell = WorldCoordinateToGridInfo(movePosition))
    return ground().GridArray.share(cell->PX, cell->PY);
  const vec2 key = GameCoordinateToGridKey(WorldToGameCoordinate(movePosition));
  auto cell = makeDetached(toInt(key.x), toInt(key.y));
  cell->GridPosition = GameToWorldCoordinate(key);
  cell->IsAllowTroop = true;
  return cell;
}

GridInfo& GridQueries::WorldCoordinateFindNearestGridInfo(vec2 worldCoordinate) {
  const vec2 game = worldCoordinate - ground().basePoint;
  const auto& cells = ground().GridArray;
  return cells(nearestIndex(game.x, cells.width()), nearestIndex(game.y, cells.height()));
}

MiniGridInfo& GridQueries::WorldCoordinateFindNearestMiniGridInfo(vec2 worldCoordinate) {
  const vec2 mini = (worldCoordinate - ground().basePoint) * 2.0f;
  const auto& cells = ground().MiniArray;
  return cells(nearestIndex(mini.x, cells.width()), nearestIndex(mini.y, cells.height()));
}

MiniGridInfo* GridQueries::GameCoordinateToMiniGridInfo(vec2 worldCoordinate) {
  const vec2 mini = WorldToGameCoordinate(worldCoordinate) * 2.0f;
  return ground().MiniArray.find(FloatToInt(mini.x), FloatToInt(mini.y));
}

int32_t GridQueries::GetGridCellHeight(float fX, float fY) {
  const int32_t x = FloatToInt(fX), y = FloatToInt(fY);
  if (const GridInfo* cell = ground().GridArray.find(x, y)) return cell->gridHeight;
  EditorLog::Log("Out of  Range !", x, ",", y);
  return 0;
}

int32_t GridQueries::GetGridHeight(float x, float z) {
  const GridInfo* cell = WorldCoordinateToGridInfo({x, z});
  return cell ? cell->gridHeight : 0;
}

bool GridQueries::IsGridType(int32_t x, int32_t y, PassGridType gridType) {
  const GridInfo* cell = ground().GridArray.find(x, y);
  return cell && cell->gridType == gridType;
}

bool GridQueries::IsInCenterMap(vec3 objPos) {
  const vec2 game = WorldToGameCoordinate(horizontal(objPos));
  return game.x > 0 && game.x < static_cast<float>(ground().Grid_X) && game.y > 0 &&
         game.y < static_cast<float>(ground().Grid_Y);
}

bool GridQueries::IsInCenterOutSideMap(vec3 objPos, int32_t, int32_t) {
  constexpr float kFirstColumn = 3, kDepth = 15;
  const vec3 offset = objPos - ground().OutSideMapCenter;
  return offset.x >= kFirstColumn && offset.x < static_cast<float>(ground().OutSideGrid_X) && offset.z > 0 &&
         offset.z < kDepth;
}

void GridQueries::ValidateGridInfo(std::shared_ptr<GridInfo>& gridInfo, const IAttackable& buildingInfo) {
  if (buildingInfo.GetTID() == BuildTID::ShenJiang || CurrentScene::scene_status() == KvLib::GameSceneType::EditScene)
    return;
  const int32_t maxX = ground().Grid_X - buildingInfo.gridW, maxY = ground().Grid_Y - buildingInfo.gridH;
  // The editor doesn't limit the lowest x, and the game doesn't limit the highest x.
  const int32_t px = GameConfigManager::IsGameEditor() ? std::min(gridInfo->PX, maxX) : std::max(gridInfo->PX, 0);
  const int32_t py = std::max(std::min(gridInfo->PY, maxY), 0);
  if (px != gridInfo->PX || py != gridInfo->PY) gridInfo = GetGridInfo(px, py, true);
}

ivec2 GridQueries::CellAtScreenCentre(int32_t gridWidth, int32_t gridHeight) {
  const Ref<Camera> camera = OstraUtil::GetCamera(GameConstant::Camera3D);
  const ScreenSize& screen = service<ScreenSize>();
  const Ray ray = camera->screenRay(vec2(screen.width / 2, screen.height / 2));
  const auto hit = castRay(ray, 20000, 1 << layerNamed("Building"));
  const vec3 point = hit ? GetGridPos(hit->point) : vec3(0);

  const auto fitted = [](float at, int32_t size, int32_t count) {
    const int32_t index = std::max(toInt(at), 0);
    return index > count - size ? count - size : index;
  };
  return {fitted(point.x, gridWidth, ground().Grid_X), fitted(point.z, gridHeight, ground().Grid_Y)};
}

std::string GridQueries::GetBaseKey(int32_t gridWidth, int32_t gridHeight) {
  const ivec2 cell = CellAtScreenCentre(gridWidth, gridHeight);
  return gridKey(cell.x, cell.y);
}

bool GridQueries::IsCanPutGrid(vec3 pos) {
  const MiniGridInfo* mini = GameCoordinateToMiniGridInfo(horizontal(pos));
  return mini && IsValidGrid(mini->gridInfo->PX, mini->gridInfo->PY, mini->AA, mini->BB, true);
}

bool GridQueries::IsValidGrid(int32_t x, int32_t y, int32_t miniX, int32_t miniY, bool CanHighWall) {
  const GridInfo* cell = ground().GridArray.find(x, y);
  const MiniGridInfo* mini = ground().MiniArray.find(miniX, miniY);
  if (!cell || !mini) return false;
  if (!mini->IsObstacle && cell->gridType != PassGridType::NOTPASS) return true;
  return CanHighWall && cell->gridType == PassGridType::HIGHWALL;
}

bool IBreach::isAt(vec3 worldPos) {
  const Ref<ICityGate> gate = Gates::ChengmenGroup();
  const auto wall = gate ? gate->component<IBreach>() : nullptr;
  return wall && wall->CheckPutHeroInCity(worldPos);
}

bool GridQueries::IsInBattleArea(vec3 worldPos) {
  const vec2 game = WorldToGameCoordinate(horizontal(worldPos)) + 0.5f;
  const vec2 size(ground().Grid_X, ground().Grid_Y);
  if (!(game.x >= 0 && game.x <= size.x && game.y >= 0 && game.y <= size.y)) return false;

  const bool isOpen = battleHooks().battle().surprise ||
                      (Gates::IsCanPutAllLayer1() && GetGridHeight(worldPos.x, worldPos.z) == 0) ||
                      IBreach::isAt(worldPos);
  if (!isOpen) return false;
  const GridInfo* cell = ground().GridArray.find(toInt(game.x - 0.5f), toInt(game.y - 0.5f));
  return cell && (cell->gridType == PassGridType::CANPASS || cell->gridType == PassGridType::CANPUT);
}

int32_t GridQueries::CheckPutSoliderStatus(vec3 position) {
  if (!IsInBattleArea(position)) return -1;
  const vec2 game = WorldToGameCoordinate(horizontal(position));
  const int32_t cx = roundHalfToEven(game.x), cy = roundHalfToEven(game.y);
  for (int32_t x = cx - 1; x <= cx + 1; ++x) {
    for (int32_t y = cy - 1; y <= cy + 1; ++y) {
      const GridInfo* cell = ground().GridArray.find(x, y);
      if (cell && cell->isBuild && cell->buildInfo && !cell->buildInfo->IsDie()) return 1;
    }
  }
  return 0;
}

bool GridQueries::HasObstacleBetween(vec3 from, vec3 to) {
  const MiniGridInfo* first = GameCoordinateToMiniGridInfo(horizontal(from));
  const MiniGridInfo* last = GameCoordinateToMiniGridInfo(horizontal(to));
  const auto isBlocked = [](const MiniGridInfo* mini) {
    return mini && mini->gridInfo->gridType == PassGridType::NOTPASS;
  };

  if (last && last->gridInfo->IsObstacle && !isBlocked(last)) return true;
  if (!first) return false;
  if (first->gridInfo->IsObstacle && !isBlocked(first)) return true;
  if (!last) return false;

  const vec2 low = glm::min(horizontal(from), horizontal(to)), high = glm::max(horizontal(from), horizontal(to));
  for (float x = low.x; x <= high.x; x += halfGridUnit) {
    for (float z = low.y; z <= high.y; z += halfGridUnit) {
      const MiniGridInfo* mini = GameCoordinateToMiniGridInfo({x, z});
      if (mini && mini->IsObstacle && !isBlocked(mini)) return true;
    }
  }
  return false;
}

const MemberTable<GridInfo> kGridInfo =
    Members<&GridInfo::PX, &GridInfo::PY, &GridInfo::PosX, &GridInfo::PosY, &GridInfo::gridType, &GridInfo::gridHeight,
        &GridInfo::isBuild, &GridInfo::IsObstacle, &GridInfo::IsAllowTroop, &GridInfo::GridPosition,
        &GridInfo::CharCount, &GridInfo::buildInfo, &GridInfo::key, &GridInfo::GetGridHeightLevel>{};
const MemberTable<MiniGridInfo> kMiniGridInfo = {
    Members<&MiniGridInfo::AA, &MiniGridInfo::BB, &MiniGridInfo::IsObstacle, &MiniGridInfo::GridPosition,
        &MiniGridInfo::key>{},
    {"gridInfo",
        +[](const MiniGridInfo& quarter) { return GridQueries::GetGridInfo(quarter.AA / 2, quarter.BB / 2, false); }},
};
using GridArray = CellArray<GridInfo>;
const MemberTable<GridArray> kGridArray = {
    Members<&GridArray::width, &GridArray::height>{},
    {"find",  // returns nil outside the grid
        +[](const GridArray& grid, int32_t x, int32_t y) {
          return grid.contains(x, y) ? grid.share(x, y) : std::shared_ptr<GridInfo>();
        }},
};
const MemberTable<ByteMatrix> kByteMatrix = {
    Members<&ByteMatrix::width, &ByteMatrix::height>{},
    {"find",  // returns the value of a cell; outside the matrix: 0
        +[](const ByteMatrix& matrix, int32_t x, int32_t y) -> int32_t {
          return matrix.contains(x, y) ? matrix(x, y) : 0;
        }},
};
const EnumTable<PassGridType> kPassGridType = Members<PassGridType::CANPUT, PassGridType::NOTPASS,
    PassGridType::CANPASS, PassGridType::STAIR, PassGridType::HIGHWALL>{};
}  // namespace Ostra
