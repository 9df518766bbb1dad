#include "GroundTest.h"
#include "core/EventHelper.h"
#include "ground/BuildingLookup.h"
#include "ground/Footprint.h"
#include "ground/FreeUnitPositionFinder.h"
#include "ground/GameSceneHelper.h"
#include "ground/Gates.h"
#include "ground/GridQueries.h"
#include "state/BattleHooks.h"

namespace Ostra {
namespace {

const std::vector<std::string> kMeadow(12, "............");

TEST_F(GroundTest, CellsMatchTheMapFile) {
  draw({"./#", "Hp6"});
  struct Case {
    int32_t x, y;
    PassGridType type;
    int32_t height, cost, weight;
    enum { Open, WithoutTroops, Obstacle } use;
  };
  for (const Case& c : {Case{0, 0, PassGridType::CANPASS, 0, 1, 1, Case::Open},
           {0, 1, PassGridType::STAIR, 3, 4, 4, Case::WithoutTroops},
           {0, 2, PassGridType::NOTPASS, 0, 120, 100, Case::Obstacle},
           {1, 0, PassGridType::HIGHWALL, 0, 80, 80, Case::Obstacle}, {1, 1, PassGridType::CANPUT, 0, 1, 1, Case::Open},
           {1, 2, PassGridType::CANPASS, 6, 1, 1, Case::Open}}) {
    SCOPED_TRACE(gridKey(c.x, c.y));
    const GridInfo& cell = ground().GridArray(c.x, c.y);
    EXPECT_EQ(cell.gridType, c.type);
    EXPECT_EQ(cell.gridHeight, c.height);
    EXPECT_EQ(cell.cost, c.cost);
    EXPECT_EQ(cell.IsObstacle, c.use == Case::Obstacle);
    EXPECT_EQ(cell.IsAllowTroop, c.use == Case::Open);
    for (const MiniGridInfo* mini : {cell.leftdown(), cell.leftup(), cell.rightdown(), cell.rightup()}) {
      EXPECT_EQ(mini->gridInfo, &cell);
      EXPECT_EQ(mini->IsObstacle, c.use == Case::Obstacle);
      EXPECT_EQ(ground().mmMatrix(mini->AA, mini->BB), c.weight);
    }
    EXPECT_EQ(cell.rightdown()->key(), gridKey(2 * c.x + 1, 2 * c.y));
  }
  EXPECT_EQ(ground().texture->width(), 2);
  EXPECT_EQ(ground().texture->pixel(1, 0), (Color{1, 1, 0, 1}));
  EXPECT_EQ(ground().texture->pixel(1, 2), (Color{0, 0, 1, 1}));
  EXPECT_EQ(ground().texture->pixel(0, 1), (Color{0, 1, 0, 1}));
}

TEST_F(GroundTest, DamagedMapIsReportedAndLeavesAnEmptyGround) {
  const std::vector<std::string> wide(1, std::string(65, '.'));
  for (const auto& [text, message] : std::initializer_list<std::pair<std::string, std::string>>{
           {"{", "grid"},
           {R"({"MapName": "M", "Width": 2, "Height": 2})", "'MapGrids' is missing"},
           {R"({"MapName": "M", "Width": -2, "Height": -2, "MapGrids": []})", "-2 x -2 cells"},
           {R"({"MapName": "M", "Width": 2, "Height": 1, "MapGrids": [{"MapGridType": 0, "MapGridAltitude": 0}]})",
               "has 1 entries for 2 cells"},
           {gridText(wide), "at most 64 x 64 fit"},
       }) {
    SCOPED_TRACE(text.substr(0, 60));
    load(text);
    EXPECT_TRUE(log.take(message));
    EXPECT_EQ(ground().Grid_X, 0);
    EXPECT_EQ(GridQueries::GetGridInfo(at(0, 0)), nullptr);
    EXPECT_THROW(GridQueries::WorldCoordinateFindNearestGridInfo({0, 0}), std::exception);
  }
}

TEST_F(GroundTest, FloatToIntToleratesRoundingErrors) {
  for (const auto& [value, whole] : {std::pair{2.9995f, 3}, {2.998f, 2}, {3.0f, 3}, {2.5f, 2}, {0.0f, 0}, {-0.5f, 0},
           {-0.9995f, -1}, {-1.2f, -1}, {3e9f, std::numeric_limits<int32_t>::max()}, {NAN, 0}})
    EXPECT_EQ(GridQueries::FloatToInt(value), whole) << value;
}

TEST_F(GroundTest, PositionsAreConvertedToCells) {
  draw(kMeadow);
  EXPECT_EQ(ground().basePoint, vec2(-15.4f, 3.95f));
  EXPECT_EQ(GridQueries::GetGridInfo(at(4, 7))->key(), "4@7");
  EXPECT_EQ(GridQueries::GameCoordinateToGridInfo({-0.5f, 0})->key(), "0@0");
  EXPECT_EQ(GridQueries::GameCoordinateToGridInfo({11.9995f, 0}), nullptr);
  EXPECT_EQ(GridQueries::WorldCoordinateFindNearestGridInfo({1e9f, 5}).key(), "11@1");
  EXPECT_EQ(GridQueries::WorldCoordinateFindNearestMiniGridInfo({-1e9f, 5}).key(), "0@2");

  const auto outside = GridQueries::GetGridInfoByWorldPos(ground().MapCenter->transform.position() + vec3(-2, 0, 1.5f));
  EXPECT_EQ(outside->key(), "-3@1");
  EXPECT_TRUE(outside->isBuild);
  EXPECT_FALSE(GridQueries::IsInBuildArea(*outside));
}

TEST_F(GroundTest, DraggedBuildingStaysOnTheMap) {
  draw(kMeadow);
  const Ref<TestBuilding> house = build(0, 0, 3, 2);
  for (const auto& [from, to] :
      {std::pair{ivec2(-2, 4), "0@4"}, {ivec2(14, 4), "14@4"}, {ivec2(5, 20), "5@10"}, {ivec2(5, -3), "5@0"}}) {
    auto cell = GridQueries::GetGridInfo(from.x, from.y, true);
    GridQueries::ValidateGridInfo(cell, *house);
    EXPECT_EQ(cell->key(), to);
  }
}

TEST_F(GroundTest, SceneryDisappearsUnderABuilding) {
  draw({".....", ".....", ".....", ".....", "....."});
  const Ref<Object> scenery =
      make(R"({"SceneryProps": {"reach": 0.6}, "children": [{"name": "Cart"}, {"name": "Tree"}]})");
  const Ref<Object> cart = scenery->child("Cart"), tree = scenery->child("Tree");
  cart->transform.setPosition(at(1, 1));
  tree->transform.setPosition(at(4, 4));
  frames();
  EXPECT_TRUE(cart->active());
  build(0, 0, 2, 2);
  frames();
  EXPECT_FALSE(cart->active());
  EXPECT_TRUE(tree->active());
}

TEST_F(GroundTest, SceneryUsesTheModelsOfItsMapVariant) {
  const Ref<Object> land = make(R"({"children": [
      {"name": "Looks", "active": false, "children": [{"name": "Tree", "children": [{"name": "Snow"}]}]},
      {"name": "SceneryProps", "SceneryProps": {"Looks": "Looks"},
       "children": [{"name": "Tree", "position": [1, 0, 2], "angles": [0, 90, 0]}, {"name": "Cart"}]}]})");
  frames();
  const Ref<Object> scenery = land->child("SceneryProps"), tree = scenery->child("Tree");
  ASSERT_EQ(scenery->childCount(), 2);
  ASSERT_TRUE(tree && tree->child("Snow"));
  EXPECT_EQ(tree->transform.localPosition(), vec3(1, 0, 2));
}

TEST_F(GroundTest, MapCentreCanBeMoved) {
  ground().MapCenter = map->child("MapCenter");
  ground().MapCenter->transform.setPosition({10, 0, 20});
  helper->InitMapCells();
  helper->ReMapCenter(12, 12);
  EXPECT_EQ(ground().basePoint, vec2(10, 20));
  EXPECT_EQ(ground().MapCenter->transform.position(), GameSceneHelper::OldMapCenterPos);
  EXPECT_EQ(GameSceneHelper::layerTwo()->transform.localPosition(), vec3(54.2f, 6.2f, 27.08f));
}

TEST_F(GroundTest, OccupiedCellCostsMoreUntilTheLastUnitLeaves) {
  draw({"..", "#."});
  const auto weight = [](int32_t x, int32_t y) { return ground().mmMatrix(2 * x, 2 * y); };
  FreeUnitPositionFinder::GridInfoChangeCount(0, 0, -1);
  EXPECT_EQ(FreeUnitPositionFinder::GetGridCharCount(0, 0), 0);
  FreeUnitPositionFinder::GridInfoChangeCount(0, 0, 1);
  FreeUnitPositionFinder::GridInfoChangeCount(0, 0, 1);
  FreeUnitPositionFinder::GridInfoChangeCount(0, 0, -1);
  EXPECT_EQ(FreeUnitPositionFinder::GetGridCharCount(0, 0), 1);
  EXPECT_EQ(weight(0, 0), 20);
  FreeUnitPositionFinder::GridInfoChangeCount(0, 0, -1);
  EXPECT_EQ(weight(0, 0), 1);
  FreeUnitPositionFinder::GridInfoChangeCount(1, 0, 1);
  EXPECT_EQ(weight(1, 0), 100);  // blocked ground keeps its cost when a unit enters
  EXPECT_EQ(FreeUnitPositionFinder::GetGridCharCount(-1, 0), 100);
}

struct TestUnit : IFightingUnit {
  vec3 where{0};
  float reach = 0;
  Ref<IAttackable> house;
  std::optional<vec3> next;
  vec3 place() const override { return where; }
  vec3 nextPlace() const override { return next.value_or(where); }
  float radius() const override { return 0; }
  float range() const override { return reach; }
  Ref<IAttackable> building() const override { return house; }
};

TEST_F(GroundTest, ArcherAttacksFromTheNearestFreeCellInRange) {
  draw(kMeadow);
  const auto cellOf = [](vec2 point) { return GridQueries::WorldCoordinateToGridInfo(point)->key(); };
  TestUnit target, archer;
  target.where = at(6, 6);
  archer.where = at(1, 6);
  archer.reach = 3.5f;
  EXPECT_EQ(cellOf(FreeUnitPositionFinder::GetAttackPoint(target, archer)), "3@6");
  FreeUnitPositionFinder::GridInfoChangeCount(3, 6, 1);
  EXPECT_EQ(cellOf(FreeUnitPositionFinder::GetAttackPoint(target, archer)), "4@6") << "the nearest cell is occupied";

  archer.where = at(5, 6);
  EXPECT_EQ(FreeUnitPositionFinder::GetAttackPoint(target, archer), vec2(archer.where.x, archer.where.z));

  archer.where = at(1, 6);
  for (const GridInfo& cell : ground().GridArray) FreeUnitPositionFinder::GridInfoChangeCount(cell.PX, cell.PY, 1);
  EXPECT_EQ(FreeUnitPositionFinder::GetAttackPoint(target, archer), vec2(target.where.x, target.where.z) - 0.25f)
      << "if all cells are occupied, the attack point is the target's position";
  target.next = at(8, 6);
  EXPECT_EQ(FreeUnitPositionFinder::GetAttackPoint(target, archer), vec2(target.next->x, target.next->z) - 0.25f)
      << "the target jumps, so the attack point is the end of the jump";
  target.house = build(6, 6, 2, 2);
  EXPECT_EQ(cellOf(FreeUnitPositionFinder::GetAttackPoint(target, archer)), "5@6")
      << "the attack point is beside the building";
}

TEST_F(GroundTest, UnitGetsAFreeCellNearAnOccupiedOne) {
  draw({"......", ".....#", "......", "......", "......", "......"});
  const auto place = [&](int32_t a) {
    return GridQueries::GetGridInfoByWorldPos(FreeUnitPositionFinder::FindNearPosCanPut(at(1, 3), a))->key();
  };
  EXPECT_EQ(place(2), "1@3");
  FreeUnitPositionFinder::GridInfoChangeCount(1, 3, 1);
  EXPECT_EQ(place(1), "1@4");
  EXPECT_EQ(place(2), "3@5") << "the cell two steps ahead is blocked";
  for (const GridInfo& cell : ground().GridArray) FreeUnitPositionFinder::GridInfoChangeCount(cell.PX, cell.PY, 1);
  EXPECT_EQ(place(2), "1@3");
  FreeUnitPositionFinder::FindNearPosCanPut(at(-20, -20), 2);
}

TEST_F(GroundTest, UnitIsPlacedOnFreeGroundOrBesideABuilding) {
  draw({"###", "#.#", "###"});
  const vec3 found = FreeUnitPositionFinder::FindPos(at(1, 1).x, at(1, 1).z, 1, 1);
  EXPECT_EQ(GridQueries::GetGridInfo(found)->key(), "1@1");
  build(1, 1, 1, 1);
  EXPECT_EQ(FreeUnitPositionFinder::FindPos(at(1, 1).x, at(1, 1).z, 1, 1), vec3(0));

  draw(kMeadow);
  build(0, 0, 12, 12);
  Random random(5);
  for (int i = 0; i < 100; ++i) {
    const vec3 offset = GridQueries::GetGridPos(FreeUnitPositionFinder::FindPos(at(5, 5).x, at(5, 5).z, 1, 1, random));
    EXPECT_TRUE(offset.x < 0.1f || offset.z < 0.1f || offset.x > 11.4f || offset.z > 11.4f)
        << offset.x << " " << offset.z;
  }
}

TEST_F(GroundTest, FreeCellsAreFoundOnAllSidesOrOnlyInFrontOrBehind) {
  draw(kMeadow);
  const vec3 ahead(1, 0, 0), right(0, 0, 1);
  const auto reach = [&](int32_t type, float range) {
    ivec2 low(999), high(-999);
    for (const MiniGridInfo* mini : FreeUnitPositionFinder::FindNearGrid(at(5, 5), range, type, ahead, right)) {
      low = glm::min(low, ivec2(mini->AA, mini->BB));
      high = glm::max(high, ivec2(mini->AA, mini->BB));
    }
    return std::pair(low, high);
  };
  EXPECT_EQ(reach(1, 4), std::pair(ivec2(6, 6), ivec2(14, 14)));
  EXPECT_EQ(reach(2, 4), std::pair(ivec2(10, 6), ivec2(18, 14)));
  EXPECT_EQ(reach(3, 4), std::pair(ivec2(2, 6), ivec2(10, 14)));
  EXPECT_TRUE(FreeUnitPositionFinder::FindNearGrid(at(5, 5), 4, 5, ahead, right).empty());
}

TEST_F(GroundTest, HasObstacleBetweenFindsHighWallsButNotBlockedGround) {
  draw({"#.#", "...", "...", "H.."});
  EXPECT_FALSE(GridQueries::HasObstacleBetween(at(0, 0), at(0, 2)));
  EXPECT_FALSE(GridQueries::HasObstacleBetween(at(1, 0), at(2, 2)));
  EXPECT_TRUE(GridQueries::HasObstacleBetween(at(2, 0), at(3, 1)));
  EXPECT_TRUE(GridQueries::IsCanPutGrid(at(3, 0))) << "units can stand on high walls";
  EXPECT_FALSE(GridQueries::IsCanPutGrid(at(0, 0)));
}

TEST_F(GroundTest, TroopsCanBeDeployedOnlyInTheBattleArea) {
  draw({"..6", "#H.", "...", "..."});
  BattleHooks::Battle battle;
  battleHooks().battle = [&] { return battle; };
  Gates::IsHasGate(true);
  EXPECT_FALSE(GridQueries::IsInBattleArea(at(0, 0)));
  Gates::IsCanPutAllLayer1(true);
  EXPECT_TRUE(GridQueries::IsInBattleArea(at(0, 0)));
  EXPECT_FALSE(GridQueries::IsInBattleArea(at(0, 2))) << "troops can't be deployed on raised ground";
  EXPECT_FALSE(GridQueries::IsInBattleArea(at(1, 0)));
  EXPECT_FALSE(GridQueries::IsInBattleArea(at(1, 1)));
  EXPECT_FALSE(GridQueries::IsInBattleArea(at(0, -1.1f)));
  battle.surprise = true;
  EXPECT_TRUE(GridQueries::IsInBattleArea(at(0, 2)));

  const Ref<TestBuilding> tower = build(3, 2, 1, 1);
  EXPECT_EQ(GridQueries::CheckPutSoliderStatus(at(1.6f, 0.6f)), 1);
  tower->isDead = true;
  EXPECT_EQ(GridQueries::CheckPutSoliderStatus(at(1.6f, 0.6f)), 0);
  EXPECT_EQ(GridQueries::CheckPutSoliderStatus(at(30, 0)), -1);
}

std::shared_ptr<BuildingData> record(int64_t guid, const std::string& tid) {
  const auto data = std::make_shared<BuildingData>();
  data->Guid = guid;
  data->tid = tid;
  return data;
}

TEST_F(GroundTest, GroundListsTheBuildingsOfTheCity) {
  const auto city = std::make_shared<MapRawData>();
  city->GridRawDatas = {{0, 12, 12, {}}, {1, 17, 21, {}}};
  for (const auto& building : {record(5, "Hut"), record(3, BuildTID::GATE), record(9, "Hut"), record(5, "Barn")}) {
    city->GridRawDatas[0].Items.emplace_back();
    city->GridRawDatas[0].Items.back().ItemBuildData = building;
  }
  load(gridText(kMeadow), city);
  std::string order;
  for (const auto& [guid, building] : ground().BuildingList) order += fmt::format("{} {} ", guid, building->tid);
  EXPECT_EQ(order, "5 Barn 3 TID_BUILDING_CHENGMEN 9 Hut ");
  EXPECT_EQ(BuildingLookup::GetBuildingByTid("Hut")->Guid, 9);
  EXPECT_EQ(BuildingLookup::GetBuildingDataByGuid(77), nullptr);
  EXPECT_EQ(ground().OutSideGrid_X, 21);

  EXPECT_FALSE(Gates::IsGateBrake());
  BuildingLookup::GetBuildingDataByGuid(3)->RecoverEndTime = wallTime + std::chrono::minutes(1);
  EXPECT_TRUE(Gates::IsGateBrake());
  draw(kMeadow);
  EXPECT_TRUE(ground().BuildingList.empty());
}

TEST_F(GroundTest, NewBuildingsHaveUniqueIds) {
  const int64_t first = BuildingLookup::GetNewBuildingId();
  EXPECT_EQ(first, BuildingLookup::CurrentMillisecond());
  EXPECT_EQ(BuildingLookup::GetNewBuildingId(), first + 1);
  EXPECT_EQ(BuildingLookup::GetNewCharacterId(), first + 2);
}

TEST_F(GroundTest, UnitsOfABuildingSurroundIt) {
  draw(kMeadow);
  const Ref<TestBuilding> hut = build(3, 3, 2, 2);
  std::vector<vec3> ring;
  for (int32_t i = 0; i < Footprint::GetBuildUnitCount(2); ++i) ring.push_back(Footprint::GetBuildUnitOffset(*hut, i));
  EXPECT_EQ(ring[3], vec3(1.5f, 0, 0));
  EXPECT_EQ(ring[6], vec3(1.5f, 0, 1.5f));
  EXPECT_EQ(ring[9], vec3(0, 0, 1.5f));
  EXPECT_EQ(ring[11], vec3(0, 0, 0.5f));
  EXPECT_EQ(ring[12], ring[0]);
  int32_t slot = 7;
  EXPECT_EQ(Footprint::GetBuildUnitRandPos(*build(0, 0, 1, 1), slot), at(0, 0));
  EXPECT_EQ(slot, 7);
  EXPECT_EQ(Footprint::outline(3, 2).size(), 4u * 5 - 4);
}

}  // namespace
}  // namespace Ostra
