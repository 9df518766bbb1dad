#pragma once

#include "app/Platform.h"
#include "assets/LoadAssetManager.h"
#include "ground/Footprint.h"
#include "ground/GameMapData.h"
#include "ground/GameSceneHelper.h"
#include "physics/Collider.h"
#include "resources/Archive.h"
#include "ui/ScreenTest.h"
#include "world/Files.h"

namespace Ostra {

// A building as far as the ground knows it.
class TestBuilding : public IAttackable {
public:
  bool isDead = false;
  bool IsDie() const override { return isDead; }
};

// The ground of a map that a test draws: see GameMapData::FromDrawing.
class GroundTest : public ScreenTest {
protected:
  GroundTest() {
    service<Platform>().packageFolder = dataFolder() / "package";
    LoadAssetManager::Instance().LoadMode(LoadAssetMode::LocalAssetBundle);
    map = instantiate(*loadResource<Template>("City/MapRoot"));
    helper = map->child("Ground")->component<GameSceneHelper>();
  }

  static std::string gridText(const std::vector<std::string>& rows) {
    return MapGridEdit::GameMapData::FromDrawing(rows)->EncodeToJson();
  }

  void load(const std::string& text, std::shared_ptr<MapRawData> city = {}) {
    const std::string name = "grid" + std::to_string(++grids_);  // loaded assets stay as they are
    replaceFile(dataFolder() / "package/gameassets/jsondata" / name, Archive::write({{name + ".json", text}}));
    bool isReady = false;
    helper->start(helper->Init(name, city, [&] { isReady = true; }));
    for (int i = 0; i < 2000 && !isReady; ++i) {
      frames();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_TRUE(isReady);
  }
  void draw(const std::vector<std::string>& rows) { load(gridText(rows)); }

  // The middle of a cell.
  static vec3 at(float x, float y) { return vec3(x + 0.5f, 0, y + 0.5f) + ground().MapCenter->transform.position(); }

  Ref<TestBuilding> build(int32_t x, int32_t y, int32_t w, int32_t h) {
    const Ref<TestBuilding> building = makeObject("Building")->add<TestBuilding>();
    building->A = x;
    building->B = y;
    building->gridW = w;
    building->gridH = h;
    building->GUID = GameSceneHelper::GetNewBuildingId();
    for (int32_t i = x; i < x + w; ++i) {
      for (int32_t j = y; j < y + h; ++j) {
        GridInfo& cell = ground().GridArray(i, j);
        cell.buildInfo = building;
        cell.isBuild = true;
        GameSceneHelper::SetMatrix(cell, GlobalData::wallWeight);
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
