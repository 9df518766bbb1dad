#include "ground/CurrentScene.h"
#include "ground/GameMapRoot.h"
#include "ground/GameSceneHelper.h"
#include "ground/Gates.h"
#include "ground/GridQueries.h"
#include "ground/IBreach.h"
#include "ground/SceneHoldAreaDrawer.h"
#include "state/BattleHooks.h"
#include "tables/obstaclesTableItem.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"

// GameSceneHelper: masks of the occupied cells, which SceneHoldAreaDrawer shows.
namespace Ostra {

const ByteMatrix& GameSceneHelper::GetHoldArray(int32_t, bool isExtendBorder) {
  const Ground& ground = Ostra::ground();
  isSneakAttack = battleHooks().battle().surprise;
  isCanPutAllLayer1 = Gates::IsCanPutAllLayer1();
  struct OccupiedTerraceCells {
    int32_t height;
    ByteMatrix& mask;
  };
  for (const OccupiedTerraceCells& layer :
      {OccupiedTerraceCells{0, DataHight0}, OccupiedTerraceCells{3, DataHight3}, OccupiedTerraceCells{6, DataHight6}}) {
    layer.mask = ByteMatrix(ground.GridArray.width(), ground.GridArray.height());
    for (const GridInfo& cell : ground.GridArray)
      if (cell.gridHeight == layer.height && isOccupied(cell, layer.height, isExtendBorder))
        layer.mask.set(cell.PX, cell.PY, 1);
  }
  return DataHight0;
}

bool GameSceneHelper::isOccupied(const GridInfo& grid, int32_t height, bool isExtendBorder) const {
  const bool isCity = CurrentScene::IsCityScene();
  if (grid.gridType != PassGridType::CANPASS) return isCity && !isExtendBorder;

  const IAttackable* building = grid.buildInfo.get();
  if (building && (building->IsDie() || building->GetTID() == BuildTID::GATEWALL)) building = nullptr;
  const auto isInBreach = [&] {
    const vec2 place = GridQueries::GameToWorldCoordinate(vec2(grid.PX, grid.PY) + GridQueries::halfGridUnit);
    return IBreach::isAt({place.x, 0, place.y});
  };
  const bool isOpen = isCity || isSneakAttack || (height == 0 && isCanPutAllLayer1) || isInBreach();
  if (isOpen && !building) return false;
  if (!building || !building->data) return true;

  if (!isExtendBorder) {
    const Ref<IAttackable> selected = ground().SelectBuilding;
    return !selected || selected->GUID != building->GUID;
  }
  const BuildingData& data = *building->data;
  const bool isLow =
      data.BuildingType == BuildingDataType::Decorate ||
      (data.BuildingType == BuildingDataType::Obstacles && data.staticObstacles && data.staticObstacles->Type == 0);
  return !(isCity && isLow);
}

ByteMatrix GameSceneHelper::GetCanPutHoldArray(int32_t height) {
  const Ground& ground = Ostra::ground();
  ByteMatrix mask(ground.GridArray.width(), ground.GridArray.height());
  const bool isOpen = battleHooks().battle().surprise || (height == 0 && Gates::IsCanPutAllLayer1());
  for (const GridInfo& cell : ground.GridArray) {
    if (cell.gridHeight != height) continue;
    const bool isTaken = cell.buildInfo && !cell.buildInfo->IsDie() && cell.buildInfo->GetTID() != BuildTID::GATEWALL;
    if (cell.gridType == PassGridType::NOTPASS || (cell.gridType == PassGridType::CANPASS && (!isOpen || isTaken)))
      mask.set(cell.PX, cell.PY, 1);
  }
  return mask;
}

ByteMatrix GameSceneHelper::GetObstacleArray() {
  ByteMatrix mask(ground().MiniGrid_X, ground().MiniGrid_Y);
  int count = 0;
  for (const MiniGridInfo& mini : ground().MiniArray) {
    if (!mini.IsObstacle) continue;
    mask.set(mini.AA, mini.BB, 1);
    ++count;
  }
  Log::info("GetObstacleArray: {}", count);
  return mask;
}

void GameSceneHelper::InitCityHoldDrawerPutHero() {
  const Ref<SceneHoldAreaDrawer> drawer = SceneHoldAreaDrawer::CityHoldDrawerPutHero();
  drawer->InitCityArea(true);
  drawer->SetColor(drawer->RectColor, drawer->LineColor);
  drawer->ShowPutHeroArea(0, 0);
  drawer->Hide();
  drawer->object().setActive(false);
}

void GameSceneHelper::InitCityHoldDrawer() {
  using KvLib::GameSceneType;
  const GameSceneType scene = CurrentScene::scene_status();
  const Ref<SceneHoldAreaDrawer> drawer = SceneHoldAreaDrawer::CityHoldDrawer();
  const bool isCity = scene == GameSceneType::PlayerScene || scene == GameSceneType::EditScene;
  if (isCity) {
    drawer->RectColor = {1, 1, 1, 0.2f};
    drawer->LineColor = {1, 1, 1, 0.5f};
  }
  drawer->InitCityArea(false);
  drawer->SetColor(drawer->RectColor, drawer->LineColor);
  if (isCity || scene == GameSceneType::ClanScene) return;
  drawer->ShowDropArea = [self = Ref(this)] {
    if (self) self->ShowDropArena(0);
  };
  drawer->ShowCityArea(0, 0, true);
}

void GameSceneHelper::ShowDropArena(float time) {
  if (CurrentScene::CurBattleType() != BattleType::PVE) return;
  const BattleHooks::Battle battle = battleHooks().battle();
  if (battle.sort != 0 || battle.mapName == "Map1") return;
  if (battle.running && std::exchange(isFirstShowArea, true)) screens().DriftAlertName("UI_ClanAgoraUI_15");
  cancelCalls("hideDropArena");
  if (!rectLine) rectLine = makeObject("RectLine")->add<GroupLineRender>();
  rectLine->object().setActive(true);

  const vec3 begin = GameMapRoot::Instance()->DropRange->transform.position();
  const vec2 p(begin.x, begin.z), size(ground().Grid_X, ground().Grid_Y);
  rectLine->ShowLiner({p, p + vec2(0, size.y), p + size, p + vec2(size.x, 0), p});
  if (time > 0) callLater("hideDropArena", time);
}

void GameSceneHelper::hideDropArena() {
  if (rectLine) rectLine->object().setActive(false);
}

}  // namespace Ostra
