#include "EffectTest.h"
#include "abilities/HeroSkillManager.h"
#include "abilities/IUnitScene.h"

namespace Ostra::GameLib::KvUnit {
namespace {

using AreaTest = EffectTest;

TEST_F(AreaTest, AreaContainsTheUnitsInside) {
  struct Case {
    const char* area;
    vec3 place;
    float blockSize;
    bool isInside;
  };
  const Case cases[] = {
      {"(CircleArea 3.0 vec3-zero)", {3.4f, 9, 0}, 0.5f, true},
      {"(CircleArea 3.0 vec3-zero)", {3.6f, 0, 0}, 0.5f, false},
      {"(CircleArea 0.0 vec3-zero)", {99, 0, 0}, 0, true},
      {"(RingArea 2.0 5.0 vec3-zero)", {1, 0, 0}, 0, false},
      {"(RingArea 2.0 5.0 vec3-zero)", {1, 0, 0}, 1, true},
      {"(LineArea 10.0 2.0 vec3-zero)", {0, 0, -0.9f}, 0, true},
      {"(LineArea 10.0 2.0 vec3-zero (vec3 0.0 0.0 1.0))", {1.5f, 0, 5}, 0, false},
      {"(LineArea 10.0 2.0 vec3-zero (vec3 -1.0 0.0 0.0))", {-9, 0, 0.9f}, 0, true},
      // Units at angles of 44 and 45.3 degrees.
      {"(FanShapedArea 5.0 90.0 (vec3 1.0 0.0 0.0) vec3-zero)", {1, 0, 0.96f}, 0, true},
      {"(FanShapedArea 5.0 90.0 (vec3 1.0 0.0 0.0) vec3-zero)", {1, 0, 1.01f}, 0, false},
      {"(FanShapedArea 5.0 90.0 (vec3 1.0 0.0 0.0) vec3-zero)", {6, 0, 0}, 0, false},
  };
  for (const Case& each : cases) {
    const auto area = thingOf<Area>(KvLisp::Helper::EvalFormString(each.area));
    ASSERT_TRUE(area) << each.area;
    hero->transform().setPosition(each.place);
    hero->BlockSize = each.blockSize;
    EXPECT_EQ(area->IsInArea(*hero), each.isInside) << each.area << " at " << each.place.x << ' ' << each.place.z;
  }
}

// A replay must find the same random places as its battle. Existing records depend on the formulas for these places, so
// the formulas must not change.
TEST_F(AreaTest, RandomPlacesUseTheUnitsRandomNumbers) {
  Recorder::Instance().isOnField = [](int64_t) { return true; };
  battleState().isRecorded = true;
  const auto drawn = std::make_shared<RandomRecord>();
  Recorder::Instance().castle.random[hero->GetRecordId()] = drawn;
  const auto place = [&](const char* script, double first, double second) {
    drawn->randomList = {first, second};
    drawn->useCnt = 0;
    const vec3 found = thingOf<Area>(KvLisp::Helper::EvalFormString(script))->GetRandomPostion(*hero);
    EXPECT_EQ(drawn->useCnt, 2u);
    return found;
  };
  const auto near = [](vec3 a, vec3 b) { return glm::distance(a, b) < 0.001f; };
  const vec3 middle{1, 2, 3};
  EXPECT_TRUE(near(place("(CircleArea 4.0 (vec3 1.0 2.0 3.0))", 0, 1), middle + vec3(0, 0, 4)));
  EXPECT_TRUE(near(
      place("(CircleArea 4.0 (vec3 1.0 2.0 3.0))", 0.5, 0.5), middle + vec3(std::sin(180), 0, std::cos(180)) * 2.0f));
  EXPECT_TRUE(near(place("(RingArea 2.0 4.0 (vec3 1.0 2.0 3.0))", 0, 0.5), middle + vec3(0, 0, 3)));
  EXPECT_TRUE(near(place("(LineArea 10.0 2.0 (vec3 1.0 2.0 3.0) (vec3 1.0 0.0 0.0))", 0.5, 0), middle + vec3(5, 0, 1)));
}

TEST_F(AreaTest, UnitsAreFilteredAndSorted) {
  const Ref<Fighter> soldier = stand(Camp::Enemy, 3), wall = stand(Camp::Enemy, 6);
  soldier->ObjType = ObjType::Zabing;
  wall->ObjType = ObjType::Building;
  wall->BuildTy = GameBattle::BuildingType::Wall;
  for (const auto& [list, unit, fits] :
      std::vector<std::tuple<const char*, Ref<Fighter>, bool>>{{"Hero;All", wall, true}, {"Hero;BuildWall", wall, true},
          {"BuildDefense", wall, false}, {"Hero; Soldier", soldier, false}, {"", wall, true}})
    EXPECT_EQ(UnitManager::IsSelectUnitType(list, *unit), fits) << list;

  hero->SetProperty("Forces", 2);
  EXPECT_TRUE(UnitManager::IsCountryType("蜀", *hero));
  EXPECT_TRUE(UnitManager::IsCountryType("无", *soldier)) << "soldiers have no country";
  EXPECT_FALSE(UnitManager::IsCountryType("蜀", *soldier));

  enemy->SetProperty("HP", 20.0f);
  soldier->SetProperty("HP", 60.0f);
  using List = UnitManager::List;
  for (const auto& [order, expected] :
      {std::pair<const char*, List>{"HPUp", {enemy, soldier, wall}}, {"HPDown", {wall, soldier, enemy}},
          {"DistanceUp", {wall, soldier, enemy}}, {"DistanceDown", {enemy, soldier, wall}}})
    EXPECT_EQ(UnitManager::GetSceneUnits(*hero, "Enemy", "", "", nullptr, order), expected) << order;
  List list = {enemy};
  UnitManager::SortUnitList(list, "Alphabet", *hero);
  EXPECT_TRUE(log.take("不支持的排序类型:Alphabet"));
}

TEST_F(AreaTest, ObjectsInFrontOfAUnitAreFound) {
  const auto at = [&](float x, float y, float z) {
    const Ref<Object> object = makeObject();
    object->transform.setPosition({x, y, z});
    return object;
  };
  const Ref<Object> self = at(0, 0, 0), ahead = at(0, 0, 5), aside = at(2, 0, 4), above = at(0, 3, 5),
                    behind = at(0, 0, -1);
  const HeroSkillManager::Objects all = {ahead, aside, above, behind};
  using Picked = HeroSkillManager::Objects;
  EXPECT_EQ(HeroSkillManager::getObjByRectangle(all, self, {0, 0, 1}, 6, 2, false), Picked{ahead});
  EXPECT_EQ(HeroSkillManager::getObjByRectangle(all, self, {0, 0, 1}, 6, 7, true), (Picked{ahead, aside, above}));
  EXPECT_EQ(HeroSkillManager::getObjsByDisAndAngle(all, self, 6, 30, false), (Picked{ahead, aside}));
  EXPECT_EQ(HeroSkillManager::getObjsByDisAndAngle(all, self, 6, 26, false), Picked{ahead});
}

}  // namespace
}  // namespace Ostra::GameLib::KvUnit
