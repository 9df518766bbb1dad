#include "TownTest.h"
#include "ground/UserData.h"
#include "tables/ContentTables.h"
#include "tables/ExcelData.h"
#include "tables/decoratesTableItem.h"
#include "town/BuildingObjects.h"

namespace Ostra {
namespace {

// Checks for each cell to which building it belongs, and for each quarter cell whether a building blocks it.
class BuildingCellsTest : public TownTest {
protected:
  static constexpr int32_t kSide = 40;

  void checkCells() const {
    std::vector<const BuildingInfo*> owner(kSide * kSide);
    std::vector<bool> isBlocked(4 * kSide * kSide);
    for (const Building& each : buildings) {
      for (int32_t x = each->gridInfo->PX; x < each->gridInfo->PX + each->gridW; ++x)
        for (int32_t y = each->gridInfo->PY; y < each->gridInfo->PY + each->gridH; ++y) {
          ASSERT_EQ(owner[static_cast<size_t>(x * kSide + y)], nullptr) << x << "@" << y << " belongs to two buildings";
          owner[static_cast<size_t>(x * kSide + y)] = each.get();
        }
      if (each->GetTID() == BuildTID::ShenJiang) continue;
      const Footprint::UnwalkableArea body = Footprint::unwalkableAreaOf(*each);
      for (const ivec2 quarter : Footprint::outline(body.size.x / 2, body.size.y / 2)) {
        const ivec2 place = body.corner + quarter;
        isBlocked[static_cast<size_t>(place.x * 2 * kSide + place.y)] = true;
      }
    }
    ASSERT_EQ(std::ssize(globalData().BuildArray), std::ranges::count_if(owner, [](auto* each) { return each; }));
    for (const GridInfo& cell : ground().GridArray) {
      const BuildingInfo* const expected = owner[static_cast<size_t>(cell.PX * kSide + cell.PY)];
      ASSERT_EQ(cell.buildInfo.get(), expected) << cell.key();
      ASSERT_EQ(cell.isBuild, expected != nullptr) << cell.key();
      if (expected) ASSERT_EQ(globalData().BuildArray[cell.key()], &expected->object()) << cell.key();
      ASSERT_EQ(cell.cost > 1, expected && expected->GetTID() != BuildTID::ShenJiang) << cell.key();
    }
    for (const MiniGridInfo& quarter : ground().MiniArray) {
      const bool expected = isBlocked[static_cast<size_t>(quarter.AA * 2 * kSide + quarter.BB)];
      ASSERT_EQ(quarter.IsObstacle, expected) << quarter.key();
      ASSERT_EQ(ground().mmMatrix(quarter.AA, quarter.BB) == GlobalData::noWalkableWeight, expected) << quarter.key();
    }
  }

  const Building& randomBuilding() {
    return buildings[static_cast<size_t>(random.whole(0, static_cast<int32_t>(buildings.size())))];
  }

  // Moves the building to a random free position, as a player can. Returns false if it finds none in 20 attempts.
  bool tryToPut(BuildingInfo& building) {
    const auto before = building.gridInfo;
    for (int i = 0; i < 20; ++i) {
      dragTo(building, random.whole(0, kSide), random.whole(0, kSide));
      if (!building.checkCanBuild()) continue;
      building.setBuilding();
      return true;
    }
    building.gridInfo = before;
    return false;
  }

  void add() {
    const bool isWall = random.whole(0, 3) == 0;
    const Building made = isWall ? make(1, 1, BuildTID::Wall) : make(random.whole(1, 5), random.whole(1, 5));
    if (tryToPut(*made)) return buildings.push_back(made);
    destroy(&made->object());
  }
  void remove() {
    const Building gone = randomBuilding();
    std::erase(buildings, gone);
    gone->unSetBuilding();
    destroy(&gone->object());
  }
  void turnBuilding() {
    BuildingInfo& building = *randomBuilding();
    const BuildingDirection before = building.direction;
    building.ChangeDirection(BuildingDirection::Left);
    if (!building.checkCanBuild()) building.ChangeDirection(before);
    building.setBuilding();
  }
  // Moves all buildings by the same distance. Like a saved layout, this moves them one after another, also to cells
  // that another building still occupies. If a building would leave the ground, does nothing.
  void applyShiftedLayout() {
    std::vector<Building> moved;
    const int32_t step = random.whole(1, 4);
    for (const Building& each : buildings)
      if (each->gridInfo->PX + step + each->gridW > kSide) return;
    for (const Building& each : buildings) put(*each, each->gridInfo->PX + step, each->gridInfo->PY);
  }

  std::vector<Building> buildings;
  Random random{20};
};

TEST_F(BuildingCellsTest, CellsBelongToTheirBuildingAfterEachMove) {
  draw(std::vector<std::string>(kSide, std::string(kSide, '.')));
  for (int i = 0; i < 120; ++i) add();
  ASSERT_GT(buildings.size(), 80u);
  checkCells();
  for (int step = 0; step < 600 && !HasFatalFailure(); ++step) {
    SCOPED_TRACE(step);
    switch (random.whole(0, 6)) {
      case 0: add(); break;
      case 1: remove(); break;
      case 2: turnBuilding(); break;
      case 3: applyShiftedLayout(); break;
      default: tryToPut(*randomBuilding());
    }
    checkCells();
  }
}

// While two altars swap their places, both stand on the same cell for a moment.
TEST_F(BuildingCellsTest, AltarsCanSwapPositions) {
  draw(std::vector<std::string>(kSide, std::string(kSide, '.')));
  buildings = {make(1, 1, BuildTID::ShenJiang), make(1, 1, BuildTID::ShenJiang)};
  put(*buildings[0], 3, 3);
  put(*buildings[1], 7, 7);
  dragTo(*buildings[0], 7, 7);
  ASSERT_TRUE(buildings[0]->checkCanBuild());
  put(*buildings[1], 3, 3);
  buildings[0]->setBuilding();
  checkCells();
}

TEST_F(BuildingCellsTest, UnitsCanAttackNewBuildingsButNotDecorations) {
  loadTables();
  draw(std::vector<std::string>(kSide, std::string(kSide, '.')));
  const auto& targets = UserData::Instance().AITarget;
  const int64_t mine = BuildingObjects::CreateBuilding("TID_BUILDING_ZHUBICHANG", "3@3", 0);
  BuildingObjects::CreateDecorate(std::string(ExcelData::GetdecoratesDic().begin()->TID), "7@7", 0);
  ASSERT_EQ(targets.size(), 1u);
  EXPECT_EQ(targets.at(mine), ground().BuildingList.at(mine));
  BuildingObjects::RemoveBuilding(mine);
  EXPECT_TRUE(targets.empty());
  for (const char* const model : {"build_GoldMine_1", "decorate_Flag"})
    for (int i = 0; i < 3; ++i) log.take(model);  // each missing model is logged, and this test has no models
}

}  // namespace
}  // namespace Ostra
