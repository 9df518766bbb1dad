#include "../ground/GroundTest.h"
#include "town/BuildingCombineManager.h"
#include "units/UnitCombineManager.h"

namespace Ostra {
namespace {

// What a map shows besides its buildings, and how it draws these.
class MapPartsTest : public GroundTest {
protected:
  Ref<Object> house() {
    return make(R"({"name": "House", "BuildModelInfoScript": {"Bodys": ["Body"], "YinYing": "Shade"}, "children": [
      {"name": "Body", "MeshRenderer": {}},
      {"name": "Shade", "MeshRenderer": {"sharedMaterials": ["Materials/Contact"]}}]})");
  }
  static bool drawsItself(Object& house) {
    bool does = true;
    for (const Ref<MeshRenderer>& part : house.componentsBelow<MeshRenderer>(Search::All)) does &= part->enabled();
    return does;
  }
  void combine(const std::string& model, const std::vector<Ref<Object>>& houses) {
    std::vector<int64_t> ids;
    for (const Ref<Object>& each : houses) ids.push_back(std::ssize(ids) + 1);
    bool isDone = false;
    helper->start(buildings.CombineBuildings({{model, ids, houses}}, [&] { isDone = true; }));
    frames(2);
    EXPECT_TRUE(isDone);
  }

  BuildingCombineManager& buildings = BuildingCombineManager::Instance();
};

TEST_F(MapPartsTest, BuildingsOfAModelAreDrawnTogetherUntilTheyChange) {
  const Ref<Object> first = house(), second = house(), other = make(R"({"name": "Plain", "MeshRenderer": {}})");
  combine("House", {first, second, other});
  EXPECT_FALSE(drawsItself(*first));
  EXPECT_FALSE(drawsItself(*second));
  EXPECT_TRUE(drawsItself(*other));  // its model says nothing
  EXPECT_TRUE(buildings.IsBaked(3));

  buildings.RemoveBuilding(1, "House");
  EXPECT_TRUE(drawsItself(*first));
  EXPECT_FALSE(drawsItself(*second));
  EXPECT_FALSE(buildings.IsBaked(1));
  PolyfoldManager::Instance().ClearPolyfoldData();
  EXPECT_TRUE(drawsItself(*second));

  buildings.Clear();
  combine(BuildTID::GATE_RUIN, {first});
  EXPECT_FALSE(buildings.IsBaked(1));
}

TEST_F(MapPartsTest, SoldiersOfAKindAreDrawnTogether) {
  const char* const kSoldier = R"({"name": "Soldier", "MeshRenderer": {}, "children": [
    {"name": "yinying", "MeshRenderer": {}}]})";
  const Ref<Object> first = make(kSoldier), second = make(kSoldier);
  UnitCombineManager& units = UnitCombineManager::Instance();
  helper->start(units.CombineUnit({{"Guard", {1}, {first}}}));
  int called = 0;
  units.CombineUnit(2, "Guard", second, [&](int64_t, const std::string&) { ++called; });
  units.CombineUnit(2, "Guard", second, [&](int64_t, const std::string&) { ++called; });
  EXPECT_TRUE(log.take("the same Guid To Polyfold....."));
  EXPECT_EQ(called, 1);
  frames(2);
  EXPECT_FALSE(first->component<MeshRenderer>()->enabled());
  EXPECT_TRUE(first->child("yinying")->component<MeshRenderer>()->enabled());  // a whole batch keeps its shadows
  EXPECT_FALSE(second->child("yinying")->component<MeshRenderer>()->enabled());
  second->setActive(false);
  units.Remove(2, "Guard");
  EXPECT_TRUE(drawsItself(*second));
}

}  // namespace
}  // namespace Ostra
