#include "../ground/GroundTest.h"
#include "assets/AssetItemManagers.h"
#include "drawing/PictureFile.h"
#include "ground/Gates.h"
#include "ground/GridQueries.h"
#include "ground/PrefabLightmapData.h"
#include "objects/Scenes.h"
#include "state/BattleHooks.h"
#include "town/BuildingCombineManager.h"
#include "town/GameMapManager.h"
#include "units/UnitCombineManager.h"

namespace Ostra {
namespace {

// Parts of a map other than buildings, and models that are drawn together.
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
    for (int64_t id = 1; id <= std::ssize(houses); ++id) ids.push_back(id);
    bool isDone = false;
    helper->start(buildings.CombineBuildings({{model, ids, houses}}, [&] { isDone = true; }));
    frames(2);
    EXPECT_TRUE(isDone);
  }

  BuildingCombineManager& buildings = BuildingCombineManager::Instance();
};

TEST_F(MapPartsTest, EqualBuildingsAreDrawnTogetherUntilTheyChange) {
  const Ref<Object> first = house(), second = house(), other = make(R"({"name": "Plain", "MeshRenderer": {}})");
  combine("House", {first, second, other});
  EXPECT_FALSE(drawsItself(*first));
  EXPECT_FALSE(drawsItself(*second));
  EXPECT_TRUE(drawsItself(*other));  // this building has no BuildModelInfoScript, so it is drawn separately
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

TEST_F(MapPartsTest, EqualSoldiersAreDrawnTogether) {
  const auto soldier = loadResource<Template>("Fighters/Swordsman");
  const Ref<Object> first = instantiate(*soldier), second = instantiate(*soldier);
  const auto drawsPart = [](const Ref<Object>& of, const char* part) {
    return of->child(part)->component<MeshRenderer>()->enabled();
  };
  UnitCombineManager& units = UnitCombineManager::Instance();
  helper->start(units.CombineUnit({{"Guard", {1}, {first}}}));
  int called = 0;
  units.CombineUnit(2, "Guard", second, [&](int64_t, const std::string&) { ++called; });
  units.CombineUnit(2, "Guard", second, [&](int64_t, const std::string&) { ++called; });
  EXPECT_TRUE(log.take("the same Guid To Polyfold....."));
  EXPECT_EQ(called, 1);
  frames(2);
  EXPECT_FALSE(drawsPart(first, "Figure/Body"));
  // CombineUnit with a list of soldiers combines only their bodies, so each keeps its own shadow.
  EXPECT_TRUE(drawsPart(first, "yinying"));
  EXPECT_FALSE(drawsPart(second, "yinying"));
  second->setActive(false);
  units.Remove(2, "Guard");
  EXPECT_TRUE(drawsItself(*second));
}

TEST_F(MapPartsTest, TexturesOfASoldierAreCombined) {
  const char* const kSoldier = R"({"name": "Guard", "children": [
    {"name": "Body", "MeshRenderer": {}}, {"name": "Shield", "MeshRenderer": {}}, {"name": "Flag", "MeshRenderer": {}}]})";
  const auto red = std::make_shared<Texture>(40, 20, Color{1, 0, 0, 1});
  const auto green = std::make_shared<Texture>(30, 60, Color{0, 1, 0, 1});
  const std::pair<const char*, std::shared_ptr<Texture>> pictures[] = {{"Body", red}, {"Shield", green}, {"Flag", red}};
  const auto quad = std::make_shared<Mesh>();
  quad->vertices = {{.uv = {0, 0}}, {.uv = {0, 1}}, {.uv = {1, 1}}};
  quad->indices = {0, 1, 2};
  const Ref<Object> first = make(kSoldier), second = make(kSoldier);
  for (const Ref<Object>& each : {first, second})
    for (const auto& [part, picture] : pictures) {
      const Ref<MeshRenderer> renderer = each->child(part)->component<MeshRenderer>();
      renderer->mesh = quad;
      renderer->setMaterial(std::make_shared<Material>());
      renderer->sharedMaterials.front()->set("_MainTex", picture);
    }

  UnitCombineManager::Instance().CombineUnit(1, "Guard", first, {});
  UnitCombineManager::Instance().CombineUnit(2, "Guard", second, {});
  frames(3);
  const auto look = [](const Ref<Object>& of, const char* part) { return of->child(part)->component<MeshRenderer>(); };
  const auto shared = look(first, "Body")->sharedMaterials.front();
  const auto atlas = shared->get<std::shared_ptr<Texture>>("_MainTex");
  for (const Ref<Object>& each : {first, second})
    for (const auto& [part, picture] : pictures) {
      EXPECT_EQ(look(each, part)->sharedMaterials.front(), shared);
      const vec2 middle = (look(each, part)->mesh->vertices[0].uv + look(each, part)->mesh->vertices[2].uv) / 2.0f;
      EXPECT_EQ(atlas->pixel(static_cast<int>(middle.x * atlas->width()), static_cast<int>(middle.y * atlas->height())),
          picture->pixel(0, 0))
          << part;
    }
  EXPECT_EQ(look(first, "Body")->mesh, look(second, "Flag")->mesh);
}

TEST_F(MapPartsTest, CityWallSwitchesBetweenRuinAndTexturedWall) {
  for (const char* name : {"Wall1", "Wall2"})
    replaceFile(dataFolder() / "package/gameassets/walltexture" / (name[4] == '1' ? "wall1" : "wall2"),
        Archive::write({{std::string(name) + ".png", writePng(Texture(name[4] - '0', 1))}}));
  const Ref<Object> made = make(R"({
    "name": "Map", "MapScript": {"CityWallCompleteScript": "Whole", "CityWallRuinScript": "Ruin"},
    "children": [{"name": "Whole", "CityWallCompleteScript": {"WallMeshRenderer": ["Whole"]}, "MeshRenderer": {}},
                 {"name": "Ruin", "CityWallRuinScript": {}}]
  })");
  const Ref<Object> whole = made->child("Whole"), ruin = made->child("Ruin");
  const auto stones = [&] {
    const auto texture = whole->component<MeshRenderer>()->material()->get<std::shared_ptr<Texture>>("_MainTex");
    return texture ? texture->width() : 0;
  };
  GameMapManager& manager = GameMapManager::Instance();
  manager.MapScript = made->component<MapScript>();
  manager.ShowCityWall(false);
  EXPECT_FALSE(whole->active());
  EXPECT_TRUE(ruin->active());
  manager.ChangeWallTexture("Wall1");
  EXPECT_FALSE(whole->active());
  manager.ShowCityWall(true);
  EXPECT_TRUE(whole->active());
  EXPECT_FALSE(ruin->active());
  EXPECT_EQ(stones(), 1);
  manager.ChangeWallTexture("Wall2");
  EXPECT_EQ(stones(), 2);
}

// Troops can be deployed in a breach, which is marked. If the whole wall is destroyed, they can be deployed anywhere on
// the lowest terrace.
TEST_F(MapPartsTest, TroopsCanBeDeployedInABreach) {
  constexpr int32_t kFirstAndGate = 0;
  draw({std::string(34, '.'), std::string(34, '.')});
  battleHooks().battle = [] { return BattleHooks::Battle(); };
  const Ref<Object> made = make(R"({"name": "Wall", "CityWallCompleteScript":
      {"wall_group_1": "1", "wall_group_2": "2", "gate_group": "Gate"}, "children": [
      {"name": "1", "children": [{"name": "PutHeroRect", "MeshRenderer": {}, "BuildingChangeColor": {}}]},
      {"name": "2", "children": [{"name": "PutHeroRect"}]}, {"name": "Gate", "children": [{"name": "PutHeroRect"}]}]})");
  for (const auto& [part, z] : {std::pair("1", 5.0f), {"2", 16.0f}, {"Gate", 27.0f}})
    made->child(part)->transform.setPosition(at(0, z));
  const Ref<CityWallCompleteScript> wall = made->component<CityWallCompleteScript>();
  const auto open = [](float z) { return GridQueries::IsInBattleArea(at(1, z)); };
  Gates::IsHasGate(true);
  Gates::ChengmenGroup(wall);
  wall->Init();
  EXPECT_FALSE(open(5));
  wall->selectBreaches(kFirstAndGate);
  wall->GateBreakOver();
  wall->ShowPutHeroRect(true);
  EXPECT_TRUE(open(0.1f) && open(9.9f) && open(27));
  EXPECT_FALSE(open(10) || open(16));
  const Ref<Object> first = made->child("1/PutHeroRect");
  EXPECT_TRUE(first->active());
  EXPECT_FALSE(made->child("2/PutHeroRect")->active());
  wall->DisapperPutHeroRect();
  frames(5, 0.1);
  EXPECT_TRUE(first->active());
  frames(10, 0.1);
  EXPECT_FALSE(first->active());

  wall->selectBreaches(CityWallCompleteScript::ATTACK_GATE_TYPE_1_2_M_3_4);
  EXPECT_TRUE(open(16));
}

TEST_F(MapPartsTest, MapAddsItsLightmapsToTheScene) {
  auto& lightmaps = service<Scenes>().lightmaps;
  lightmaps = {std::make_shared<Texture>(1, 1)};
  make(R"({"PrefabLightmapData": {}})")->component<PrefabLightmapData>()->InitLightingmap();
  EXPECT_EQ(lightmaps.size(), 1);

  const Ref<Object> map = make(R"({
    "PrefabLightmapData": {"m_RendererInfo": [{"renderer": "Land", "lightmapIndex": 1, "lightmapOffsetScale": [2, 3, 4, 5]}]},
    "children": [{"name": "Land", "MeshRenderer": {}}, {"name": "Sky", "MeshRenderer": {}}]
  })");
  const Ref<PrefabLightmapData> light = map->component<PrefabLightmapData>();
  light->m_Lightmaps = {std::make_shared<Texture>(2, 1), std::make_shared<Texture>(3, 1)};
  light->InitLightingmap();
  EXPECT_EQ(lightmaps.size(), 3);
  const Ref<MeshRenderer> land = map->child("Land")->component<MeshRenderer>();
  EXPECT_EQ(lightmaps.at(static_cast<size_t>(land->lightmapIndex))->width(), 3);
  EXPECT_EQ(land->lightmapScaleOffset, vec4(2, 3, 4, 5));
  EXPECT_EQ(map->child("Sky")->component<MeshRenderer>()->lightmapIndex, -1);
}

TEST_F(MapPartsTest, HiddenMapCreatesItsEffectsWhenShownAgain) {
  for (const char* name : {"Smoke", "Dust"})
    replaceFile(dataFolder() / "package/gameassets/mapprefab" / (name == std::string("Dust") ? "dust" : "smoke"),
        Archive::write({{std::string(name) + ".template.json", "{}"}}));
  const Ref<Object> made = make(R"({"name": "Map", "MapScript": {"Particle": "Effects"},
    "children": [{"name": "Effects", "children": [{"name": "Smoke"}, {"name": "Dust"}]}]})");
  const auto effects = [&] {
    int32_t count = 0;
    for (const Ref<Object>& anchor : made->child("Effects")->children()) count += anchor->childCount();
    return count;
  };
  const auto show = [&](int frameCount) {
    made->setActive(true);
    helper->start(made->component<MapScript>()->Init());
    frames(frameCount);
  };
  show(1);  // in the next frame, the effects could be loaded already
  made->setActive(false);
  framesUntil([] { return AssetItemManager_MapPrefab::Instance().HasAssetItem("Dust"); });
  frames(3);
  EXPECT_EQ(effects(), 0);
  show(3);
  framesUntil([&] { return effects() == 2; });
  show(3);
  EXPECT_EQ(effects(), 2);
}

}  // namespace
}  // namespace Ostra
