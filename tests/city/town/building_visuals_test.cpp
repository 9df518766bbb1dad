#include "../ground/GroundTest.h"
#include "core/Session.h"
#include "ground/Gates.h"
#include "tables/ContentTables.h"
#include "town/BuildEditStateFloorScript.h"
#include "town/BuildingAccessoryCtrl.h"
#include "town/BuildingChangeColor.h"
#include "town/BuildingDefendRange.h"
#include "town/GateWall.h"

namespace Ostra {
namespace {

class BuildingVisualsTest : public GroundTest {
protected:
  static size_t shownBelow(Object& parent) {
    size_t shown = 0;
    for (const Ref<Object>& child : parent.children()) shown += child->active();
    return shown;
  }
};

TEST_F(BuildingVisualsTest, FloorShowsTheFootprintOfItsBuilding) {
  const Ref<Object> made = make(R"({
    "name": "Floor", "BuildEditStateFloorScript": {"Floor": "Quad", "Floor_Renderer": "Quad", "LinePos": "Lines"},
    "children": [{"name": "Quad", "MeshRenderer": {}}, {"name": "Lines"}, {"template": "Town/BuildArrow"}]
  })");
  const auto floor = made->component<BuildEditStateFloorScript>();
  const Ref<Object> building = makeObject("Building");
  floor->Show(building, 2, 3, BuildGridColor::green);
  EXPECT_EQ(shownBelow(*floor->LinePos), 3u + 4u);
  EXPECT_EQ(floor->BuildArrow->lv_jiantou_Right->transform.localPosition(), vec3(2, 0, 0));
  EXPECT_EQ(floor->BuildArrow->lv_jiantou_Back->transform.localPosition(), vec3(0, 0, -2.5));
  building->transform.setPosition({5, 0, 7});
  frames();
  EXPECT_EQ(made->transform.position(), vec3(5, 0, 7));

  floor->Show(building, 1, 1, BuildGridColor::red);
  EXPECT_EQ(shownBelow(*floor->LinePos), 4u);
  floor->Show(building, 1, 1, BuildGridColor::empty);
  EXPECT_FALSE(made->active());
}

// The upgrade sign keeps its size, although the building scales the object that contains the sign.
TEST_F(BuildingVisualsTest, UpgradeSignKeepsItsSize) {
  const Ref<Object> made = make(R"({
    "name": "Accessories", "scale": [0.25, 0.25, 0.25], "BuildingAccessoryCtrl": {"LevelUpSign": "Sign"},
    "children": [{"name": "Sign", "active": false}]
  })");
  const auto accessories = made->component<BuildingAccessoryCtrl>();
  accessories->SetLevelupState(true, {2, 2});
  EXPECT_TRUE(accessories->LevelUpSign->active());
  EXPECT_EQ(accessories->LevelUpSign->transform.scale(), vec3(1));
  EXPECT_EQ(accessories->LevelUpSign->transform.position(), vec3(0, 0, 0.5));
}

TEST_F(BuildingVisualsTest, FadedPartRestoresItsColours) {
  const Ref<Object> made = make(R"({
    "name": "Part", "MeshRenderer": {"sharedMaterials": ["Materials/PlaceFree"]}, "BuildingChangeColor": {}
  })");
  const auto part = made->component<BuildingChangeColor>();
  const auto color = [&] { return made->component<Renderer>()->sharedMaterials[0]->get<Color>("_Color"); };
  const Color own = color();
  part->SetDisappear(1, 0);
  frames(6, 0.1);  // the fade begins after the first frame
  EXPECT_LT(color().a, own.a * 0.7f);
  EXPECT_TRUE(made->active());
  frames(6, 0.1);
  EXPECT_FALSE(made->active());
  part->ResetAlpha();
  EXPECT_EQ(color(), own);
  EXPECT_FALSE(made->active());
}

struct TowerCase {
  const char* name;
  int32_t x;  // position of the tower; from x = 4 on, the ground is 3 higher
  float radius;
};

TEST_F(BuildingVisualsTest, RingShowsTheRangeOfATower) {
  loadTable("buildings",
      "ListID TID Level Width Height AttackDistance MinAttackRange Level2Effect\n"
      "Tower1 Tower 1 2 2 7 0 High\n"
      "Well1 Well 1 2 2 0 0 -1");
  loadTable("Effect", "ListID AttId1 Formula1 Value1\nHigh AttackDistance 2 0.5");
  draw({"......", "......", "......", "......", "333333", "333333", "333333", "333333"});
  const Ref<Object> made = make(R"({
    "name": "Ring", "BuildingDefendRange": {},
    "children": [
      {"name": "MaxRange0", "MeshRenderer": {"sharedMaterials": ["Materials/DefendMax0"]}},
      {"name": "MaxRange1", "MeshRenderer": {"sharedMaterials": ["Materials/DefendMax1"]}},
      {"name": "MinRange0", "MeshRenderer": {"sharedMaterials": ["Materials/DefendMin0"]}}
    ]
  })");
  const auto ring = made->component<BuildingDefendRange>();
  const auto buildingAt = [&](const char* tid, int32_t x) {
    const Ref<Object> object = make(R"({"name": "Tower", "children": [{"name": "Build"}]})");
    const Ref<BuildingInfo> building = object->add<BuildingInfo>();
    building->SetData(std::make_shared<BuildingData>(tid, 1, BuildingDataType::Normal));
    building->A = x;
    building->B = 1;
    building->transform().setPosition(at(static_cast<float>(x), 1));
    return building;
  };

  for (const TowerCase& reach :
      {TowerCase{"tower on the lowest ground", 1, 7}, TowerCase{"tower on a terrace", 5, 10}}) {
    SCOPED_TRACE(reach.name);
    ring->ShowDefendRange(true, buildingAt("Tower", reach.x));
    EXPECT_TRUE(made->active());
    EXPECT_FLOAT_EQ(ring->MaxRange0->transform.localScale().x, 2 * reach.radius / 5.12f);
    EXPECT_FLOAT_EQ(ring->MaxRange1->component<Renderer>()->material()->get<float>("_Range"), 2 * reach.radius);
    EXPECT_FALSE(ring->MinRange0->active());
  }
  ring->ShowDefendRange(true, buildingAt("Well", 1));
  EXPECT_FALSE(made->active());
}

TEST_F(BuildingVisualsTest, WallsOfLockedTerracesAreHidden) {
  draw({"......", "......", "333333", "333333", "666666", "666666"});
  const Ref<Object> made = make(R"({
    "name": "Walls", "GateWall": {"gateWall": ["A", "B", "C"]},
    "children": [{"name": "1", "children": [{"name": "A"}]}, {"name": "2", "children": [{"name": "B"}]},
                 {"name": "3", "children": [{"name": "C"}]}]
  })");
  const auto walls = made->component<GateWall>();
  for (size_t i = 0; i < 3; ++i) made->child(i)->transform.setPosition(at(static_cast<float>(2 * i), 1));
  frames();
  EXPECT_EQ(walls->GetBuildingInfo(-1), nullptr);
  EXPECT_EQ(walls->GetBuildingInfo(3), nullptr);
  EXPECT_EQ(&walls->GetBuildingInfo(2)->object(), made->child(size_t{2}).get());

  EXPECT_EQ(Gates::GateWallGroup(), walls);
  Gates::SetGateWallUnlockState(Gates::GATE_WALL_UNLOCK_STATE_LEVEL_2);
  walls->CheckGateWallUnlock();
  EXPECT_TRUE(made->child(size_t{0})->active());
  EXPECT_FALSE(made->child(size_t{1})->active());
  EXPECT_FALSE(made->child(size_t{2})->active());
}

}  // namespace
}  // namespace Ostra
