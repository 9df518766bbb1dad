#include "SiegeTest.h"
#include "fighters/PathsThroughObstacles.h"
#include "ground/GridQueries.h"
#include "ground/PathGrid.h"

namespace Ostra::GameBattle {
namespace {

class FighterPathTest : public SiegeTest {
protected:
  static Ref<Fighter> still(Ref<Fighter> fighter) {
    fighter->SetProperty("MoveSpeed", 0.0f);
    return fighter;
  }
  // Returns the shortest distance between `fighter` and the `others` while `fighter` walks.
  float nearestTo(const std::vector<Ref<Fighter>>& others, const Ref<Fighter>& fighter, int most = 600) {
    float nearest = 100;
    for (int i = 0; i < most && (i < 10 || fighter->movement->isMove); ++i) {
      steps(1);
      for (const Ref<Fighter>& other : others)
        nearest = std::min(nearest, glm::distance(other->movement->place(), fighter->movement->place()));
    }
    return nearest;
  }
  std::pair<Ref<Fighter>, Ref<Fighter>> twoInTheOpen(vec2 one, vec2 other) {
    draw(std::vector<std::string>(30, std::string(30, '.')));
    return {soldier("Uni_daodun1", Camp::Self, one), soldier("Uni_daodun1", Camp::Self, other)};
  }
  void send(const Ref<Fighter>& fighter, vec2 place) {
    const vec2 world = GridQueries::GameToWorldCoordinate(place);
    fighter->movement->SetTargetPos({world.x, 0, world.y});
  }
};

TEST_F(FighterPathTest, PathLeadsAroundStandingUnits) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  std::vector<Ref<Fighter>> row;
  for (float y = 10; y < 15; y += 0.5f) row.push_back(still(soldier("Uni_daodun1", Camp::Self, {12, y})));
  const Ref<Fighter> fighter = soldier("Uni_daodun1", Camp::Self, {5, 12});
  send(fighter, {20, 12});
  EXPECT_GT(nearestTo(row, fighter), 0.4f);
  EXPECT_EQ(fighter->movement->place(), vec2(20, 12));
}

TEST_F(FighterPathTest, PathBesideAnotherUnitDoesntStartBackwards) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  const PathBlockingUnit beside{{10.2f, 10.7f}, 0.3f};
  const std::vector<vec2> way = PathGrid::current().findPath({10.2f, 10.2f}, {20, 10}, {&beside, 1});
  ASSERT_FALSE(way.empty());
  EXPECT_GT(way.front().x, 10.2f);
}

TEST_F(FighterPathTest, MeetingUnitsPassEachOther) {
  const auto [fighter, other] = twoInTheOpen({5, 12}, {20, 12});
  send(fighter, {19, 12});
  send(other, {6, 12});
  EXPECT_GT(nearestTo({other}, fighter), 0.35f);
  EXPECT_EQ(fighter->movement->place(), vec2(19, 12));
}

TEST_F(FighterPathTest, UnitsOnTheSamePathKeepTheirDistance) {
  const auto [fighter, other] = twoInTheOpen({5, 12}, {5.04f, 12});
  send(fighter, {25, 12});
  send(other, {25, 13});
  steps(2 * BattleState::kStepsASecond);
  EXPECT_GT(nearestTo({other}, fighter), 0.35f);
}

TEST_F(FighterPathTest, UnitInsideABuildingMovesOut) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  stand(BuildTID::OilWell, 1, {10, 10});
  const Ref<Fighter> fighter = soldier("Uni_daodun1", Camp::Self, {5, 5});
  destroyNow(Handle(fighter->component<FighterAI>()));  // without its AI, the soldier doesn't patrol
  fighter->movement->PutAt({11.5f, 11.5f});             // a skill can move a unit into a building
  ASSERT_FALSE(PathGrid::current().canStand(fighter->movement->place()));
  steps(2 * BattleState::kStepsASecond);
  EXPECT_TRUE(PathGrid::current().canStand(fighter->movement->place()));
}

// The target stands below a terrace. The only stairs are far away.
TEST_F(FighterPathTest, UnitJumpsDownToALowerTarget) {
  std::vector<std::string> rows(30, std::string(30, '.'));
  for (int x = 12; x < 24; ++x) rows[x] = std::string(30, '3');
  rows[10][27] = rows[10][28] = '1';
  rows[11][27] = rows[11][28] = '2';
  draw(rows);
  const Ref<Fighter> well = building(BuildTID::OilWell, 1, {4, 3}),
                     fighter = soldier("Uni_daodun1", Camp::Self, {14, 4});
  ASSERT_TRUE(PathGrid::current().areConnected(
      *PathGrid::current().nearestCorner({14, 4}), *PathGrid::current().nearestCorner({8, 4})));
  bool leapt = false;
  for (int i = 0; i < 300 && well->HP() == well->MaxHP(); ++i) {
    steps(1);
    leapt |= fighter->movement->IsInAir();
  }
  EXPECT_TRUE(leapt);
  EXPECT_LT(well->HP(), well->MaxHP());
}

// Searches for paths from many places to two small areas.
TEST_F(FighterPathTest, SearchInACorridorFindsNearlyTheShortestPath) {
  Random random(5);
  draw(std::vector<std::string>(40, std::string(40, '.')));
  for (int32_t x = 3; x < 35; x += 3)
    for (int32_t y = 3; y < 35; y += 3)
      if (random.whole(0, 4) > 0) stand(BuildTID::OilTank, 1, {x, y});
  PathGrid& ways = PathGrid::current();
  const auto lengthOf = [](vec2 from, const std::vector<vec2>& way) {
    float length = 0;
    for (const vec2 turn : way) length += glm::distance(std::exchange(from, turn), turn);
    return length;
  };
  float plain = 0, beside = 0;
  int found = 0, asked = 0;
  for (const vec2 goal : {vec2(20, 20), vec2(6, 33)})
    for (int i = 0; i < 100; ++i) {
      const vec2 from(random.whole(1, 39), random.whole(1, 39)), to = goal + vec2(random.whole(0, 3), 0);
      const std::vector<vec2> way = ways.findPath(from, to);
      if (lengthOf(from, way) < 3) continue;
      ++asked;
      const std::vector<vec2> known = ways.findPathInCorridor(from, to, {});
      if (known.empty()) continue;
      ++found;
      plain += lengthOf(from, way);
      beside += lengthOf(from, known);
    }
  EXPECT_GT(found, 0.9f * asked);
  EXPECT_LT(beside, 1.03f * plain);
}

TEST_F(FighterPathTest, PathSearchCanBeStopped) {
  struct CellBudget : IThreadTask {
    int left;
    explicit CellBudget(int cells) : left(cells) {}
    void beginStep() override { --left; }
    bool isRunning() const override { return left >= 0; }
    void run() override {}
    void stop() override {}
  };
  draw(std::vector<std::string>(30, std::string(30, '.')));
  CellBudget little(5), much(10000);
  EXPECT_TRUE(PathGrid::current().findPath({3, 3}, {25, 20}, {}, &little).empty());
  EXPECT_FALSE(PathGrid::current().findPath({3, 3}, {25, 20}, {}, &much).empty());
}

}  // namespace
}  // namespace Ostra::GameBattle
