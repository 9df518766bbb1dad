#include "../town/TownTest.h"
#include "ground/GridQueries.h"
#include "ground/PathGrid.h"
#include "units/SceneUnits.h"
#include "units/Stroll.h"
#include "units/UnitVisual.h"
#include "units/UnitWalk.h"

namespace Ostra {
namespace {

using GameBattle::BaseObject;

class PeopleTest : public TownTest {
protected:
  PeopleTest() { World::current().clock.setFixedDelta(0.1f); }

  Ref<UnitWalk> addUnit(vec2 place, BaseObject::Kind kind = BaseObject::Kind::People) {
    const Ref<Object> made = makeObject("Somebody");
    const Ref<BaseObject> unit = made->add<BaseObject>();
    made->add<Stroll>();
    const Ref<UnitWalk> walk = made->add<UnitWalk>();
    unit->InitAI(kind, BaseObject::Camp::Enemy, "", false);
    walk->PutAt(place);
    unit->StartAI(true);
    return walk;
  }

  // Returns the cell if this place is inside a building, else null. People must not walk there.
  static const GridInfo* coveredCellAt(vec2 place) {
    const GridInfo* const cell = GridQueries::GameCoordinateToGridInfo(place);
    if (!cell || !cell->buildInfo) return nullptr;
    const Footprint::UnwalkableArea body = Footprint::unwalkableAreaOf(*cell->buildInfo);
    const vec2 inside = 2.0f * place - vec2(body.corner);
    const bool isInside = inside.x > 0.01f && inside.y > 0.01f && inside.x < static_cast<float>(body.size.x) - 0.01f &&
                          inside.y < static_cast<float>(body.size.y) - 0.01f;
    return isInside ? cell : nullptr;
  }
};

TEST_F(PeopleTest, PeopleWalkAroundMovedBuildings) {
  draw(std::vector<std::string>(24, std::string(24, '.')));
  Random random(5);
  std::vector<Building> buildings;
  for (int32_t i = 0; i < 16; ++i) {
    buildings.push_back(make(3, 3));
    put(*buildings.back(), 2 + i % 4 * 5, 2 + i / 4 * 5);
  }
  std::vector<Ref<UnitWalk>> people;
  for (int32_t i = 0; i < 30; ++i) people.push_back(addUnit({random.whole(0, 24), random.whole(0, 24)}));

  for (int round = 0; round < 40; ++round) {
    // Moves a building onto a person or close to it. If there is no room, the building stays where it is.
    const Ref<UnitWalk>& person = people[static_cast<size_t>(random.whole(0, 30))];
    BuildingInfo& building = *buildings[static_cast<size_t>(random.whole(0, 16))];
    const ivec2 ahead = person->place() + vec2(random.whole(-3, 2), random.whole(-3, 2));
    const auto before = building.gridInfo;
    dragTo(building, ahead.x, ahead.y);
    if (!building.checkCanBuild()) dragTo(building, before->PX, before->PY);
    building.setBuilding();

    std::vector<vec2> began;
    for (const auto& each : people) began.push_back(each->place());
    std::vector<float> farthest(people.size());
    for (int step = 0; step < 100; ++step) {
      frames(1, 0.1);
      for (size_t i = 0; i < people.size(); ++i) {
        const vec2 place = people[i]->place();
        farthest[i] = std::max(farthest[i], glm::distance(place, began[i]));
        ASSERT_EQ(coveredCellAt(place), nullptr)
            << "a person walks through a building at " << place.x << ", " << place.y;
      }
    }
    for (size_t i = 0; i < people.size(); ++i)
      EXPECT_GT(farthest[i], 0.4f) << "a person is stuck at " << began[i].x << ", " << began[i].y;
  }
}

TEST_F(PeopleTest, PeopleUseTheStairs) {
  draw({"......", "......", "..//..", "..//..", "333333", "333333"});
  for (const int32_t y : {2, 3})
    for (const int32_t x : {2, 3}) ground().GridArray(x, y).gridHeight = x - 1;
  globalData().clearPaths();
  const Ref<UnitWalk> walk = addUnit({0.5f, 0.5f});
  destroyNow(walk->component<Stroll>());
  ASSERT_TRUE(walk->GoTo({5.5f, 5.5f}));
  float height = 0;
  while (walk->IsWalking()) {
    frames(1, 0.1);
    const float now = GridQueries::GetGridPos(walk->transform().position()).y;
    EXPECT_GE(now, height);
    EXPECT_LE(now, height + 0.4f) << "the unit climbs more than a step";
    height = now;
  }
  EXPECT_EQ(height, 3);
  EXPECT_FALSE(PathGrid::current().areConnected({1, 1}, {100, 1}));
}

// Heroes and soldiers stay near their building, and follow it when it is moved.
TEST_F(PeopleTest, SoldiersStayNearTheirBuilding) {
  draw(std::vector<std::string>(30, std::string(30, '.')));
  const Building barrack = make(2, 2);
  put(*barrack, 4, 4);
  const Ref<UnitWalk> soldier = addUnit({4, 4}, BaseObject::Kind::Zabing);
  soldier->component<BaseObject>()->SetFatherBuild(barrack, 0);
  const auto farthestFrom = [&](vec2 middle) {
    float farthest = 0;
    for (int i = 0; i < 600; ++i) {
      frames(1, 0.1);
      farthest = std::max(farthest, glm::distance(soldier->place(), middle));
    }
    return farthest;
  };
  EXPECT_LT(farthestFrom({5, 5}), 5);
  put(*barrack, 22, 20);
  farthestFrom({0, 0});  // lets a minute pass, in which the soldier walks to the new place of its barracks
  EXPECT_LT(farthestFrom({23, 21}), 5);
}

TEST_F(PeopleTest, VillagersStopLessThanSoldiers) {
  draw(std::vector<std::string>(24, std::string(24, '.')));
  const Ref<UnitWalk> villager = addUnit({12, 12}), soldier = addUnit({12, 12}, BaseObject::Kind::Zabing);
  int32_t villagerStands = 0, soldierStands = 0;
  for (int i = 0; i < 600; ++i) {
    frames(1, 0.1);
    villagerStands += !villager->IsWalking();
    soldierStands += !soldier->IsWalking();
  }
  EXPECT_LT(villagerStands, 60);  // a villager stops only for a short time after each walk
  EXPECT_GT(soldierStands, 100);
}

// In the city, units move ten times per second but are drawn far more often.
TEST_F(PeopleTest, ModelsWalkSmoothly) {
  draw(std::vector<std::string>(20, std::string(20, '.')));
  const Ref<UnitWalk> walk = addUnit({2, 2});
  const Ref<UnitVisual> body = walk->object().add<UnitVisual>();
  body->model = makeObject("Model", walk->object());
  destroyNow(walk->component<Stroll>());
  walk->GoTo({17, 17});
  constexpr float kFrame = 0.015f;
  frames(100, kFrame);
  while (glm::distance(walk->place(), {17, 17}) > 2) {
    const vec3 before = body->model->transform.position();
    frames(1, kFrame);
    ASSERT_NEAR(glm::distance(before, body->model->transform.position()), walk->speed * kFrame, 0.001f);
  }
}

// If an altar is walled in, a hero that stands on it stays there. A hero outside walks around outside the walls.
TEST_F(PeopleTest, HeroesDontWalkThroughWallsAroundTheirAltar) {
  draw(std::vector<std::string>(20, std::string(20, '.')));
  const Building altar = make(1, 1, BuildTID::ShenJiang);
  put(*altar, 10, 10);
  const Ref<UnitWalk> inside = addUnit({10.5f, 10.5f}, BaseObject::Kind::Hero),
                      outside = addUnit({5, 5}, BaseObject::Kind::Hero);
  for (const auto& hero : {inside, outside}) hero->component<BaseObject>()->SetFatherBuild(altar, 0);
  for (int32_t x = 9; x <= 11; ++x)
    for (int32_t y = 9; y <= 11; ++y)
      if (x != 10 || y != 10) put(*make(1, 1, BuildTID::Wall), x, y);
  float way = 0;
  for (int i = 0; i < 300; ++i) {
    const vec2 before = outside->place();
    frames(1, 0.1);
    way += glm::distance(before, outside->place());
    ASSERT_EQ(coveredCellAt(outside->place()), nullptr);
    ASSERT_EQ(inside->place(), vec2(10.5f, 10.5f));
  }
  EXPECT_GT(way, 3);
}

TEST_F(PeopleTest, PassersbyDontWalkThroughBuildings) {
  draw(std::vector<std::string>(16, std::string(16, '.')));
  const Building first = make(3, 3), second = make(3, 3);
  put(*first, 3, 3);
  const Ref<Object> scenery = WorldTest::make(R"({"Passersby": {"speed": 2}, "children": [{}, {}, {}, {}]})");
  std::set<int> places;
  for (int step = 0; step < 400; ++step) {
    if (step == 200) put(*second, 8, 8);
    frames(1, 0.1);
    for (const Ref<Object>& each : scenery->children()) {
      const vec3 place = GridQueries::GetGridPos(each->transform.position());
      ASSERT_EQ(coveredCellAt({place.x, place.z}), nullptr);
      places.insert(static_cast<int>(place.x) * 16 + static_cast<int>(place.z));
    }
  }
  EXPECT_GT(places.size(), 40);
}

}  // namespace
}  // namespace Ostra
