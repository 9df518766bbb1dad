#pragma once

#include "app/Platform.h"
#include "assets/LoadAssetManager.h"
#include "ground/BuildingLookup.h"
#include "ground/Footprint.h"
#include "ground/GameMapData.h"
#include "ground/GameSceneHelper.h"
#include "ground/GridQueries.h"
#include "physics/Collider.h"
#include "resources/Archive.h"
#include "ui/ScreenTest.h"
#include "world/Files.h"

namespace Ostra {

// A building that only occupies cells. Real buildings are in TownTest.h.
class TestBuilding : public IAttackable {
public:
  bool isDead = false;
  bool IsDie() const override { return isDead; }
};

// Creates a ground from a text map. Each string is a line of cells with the same x, and each letter is a cell:
//   .  walkable   #  blocked   H  high wall   /  stair   p  troops can be deployed   3 and 6  raised ground
//   1 2  and  4 5  steps of the stairs that lead up to height 3 and 6, along x
class GroundTest : public ScreenTest {
protected:
  GroundTest() {
    service<Platform>().packageFolder = dataFolder() / "package";
    LoadAssetManager::Instance().LoadMode(LoadAssetMode::LocalAssetBundle);
    map = instantiate(*loadResource<Template>("City/MapRoot"));
    helper = map->child("Ground")->component<GameSceneHelper>();
  }

  static std::string gridText(const std::vector<std::string>& rows) {
    static constexpr std::string_view kLetters = ".#H/p361245";
    static constexpr MapGridEdit::GameMapDataInfo kCells[] = {
        {0, 0}, {-1, 0}, {2, 0}, {1, 3}, {-3, 0}, {0, 3}, {0, 6}, {1, 1}, {1, 2}, {1, 4}, {1, 5}};
    MapGridEdit::GameMapData data;
    data.SizeH = static_cast<int32_t>(rows.size());
    data.SizeW = static_cast<int32_t>(rows[0].size());
    for (const std::string& row : rows)
      for (const char letter : row) data.MapInfoList.push_back(kCells[kLetters.find(letter)]);
    return data.EncodeToJson();
  }

  void load(const std::string& text, std::shared_ptr<MapRawData> city = {}) {
    // A loaded asset can't be replaced, so each map has its own name.
    const std::string name = "grid" + std::to_string(++grids_);
    replaceFile(dataFolder() / "package/gameassets/jsondata" / name, Archive::write({{name + ".json", text}}));
    bool isReady = false;
    helper->start(helper->Init(name, city, [&] { isReady = true; }));
    framesUntil([&] { return isReady; });
  }
  void draw(const std::vector<std::string>& rows) { load(gridText(rows)); }

  // Returns the world position of the middle of a cell.
  static vec3 at(float x, float y) { return vec3(x + 0.5f, 0, y + 0.5f) + ground().MapCenter->transform.position(); }

  Ref<TestBuilding> build(int32_t x, int32_t y, int32_t w, int32_t h) {
    const Ref<TestBuilding> building = makeObject("Building")->add<TestBuilding>();
    building->A = x;
    building->B = y;
    building->gridW = w;
    building->gridH = h;
    building->GUID = BuildingLookup::GetNewBuildingId();
    for (int32_t i = x; i < x + w; ++i) {
      for (int32_t j = y; j < y + h; ++j) {
        GridInfo& cell = ground().GridArray(i, j);
        cell.buildInfo = building;
        cell.isBuild = true;
        GridQueries::SetMatrix(cell, GlobalData::wallWeight);
      }
    }
    for (const ivec2 quarter : Footprint::outline(w, h))
      ground().MiniArray(2 * x + quarter.x, 2 * y + quarter.y).IsObstacle = true;
    globalData().clearPaths();
    return building;
  }

  Ref<Object> map;
  Ref<GameSceneHelper> helper;

private:
  int grids_ = 0;
};

}  // namespace Ostra
