#include "../ClientTest.h"
#include "Finger.h"
#include "camera/CameraMove.h"
#include "ground/Ground.h"
#include "panels/MapGridEditScene.h"
#include "panels/Panel_MapGridEditScript.h"
#include "scenes/GameSceneManager.h"
#include "scenes/GameScenes.h"

namespace Ostra {

using MapGridEditor = ClientTest;

TEST_F(MapGridEditor, EditorPaintsTouchedCellsAndSavesThem) {
  using namespace MapGridEdit;
  start();
  *MapGridEditScene::Folder = dataFolder() / "grids";
  waitFor("Panel_Login");
  KvLib::GameSceneManager& scenes = KvLib::GameSceneManager::Instance();
  scenes.LoadScene2(std::make_shared<PlainEngineScene>("MapGridEdit"), scenes.kClouds);
  tap("新建");
  const GameMapData& grid = *scenes.Cur<MapGridEditScene>()->CurGameMap;
  const vec3 corner = grid.MapGrids(0, 0)->object().parent()->transform.position();
  const auto pixelOf = [&](int32_t x, int32_t y) {
    return vec2(CameraMove::Instance()->GetCamera()->worldToScreen(corner + vec3(x + 0.5f, 0, y + 0.5f)));
  };
  tap("格子");
  tap("OnClickMapGridCellJump_3");
  Finger().drag(pixelOf(18, 24), pixelOf(18, 27), 12);
  for (int32_t y = 23; y <= 28; ++y)
    EXPECT_EQ(grid.cell(18, y), (y < 24 || y > 27 ? GameMapDataInfo{} : GameMapDataInfo{2, 3})) << y;
  EXPECT_EQ(grid.MapGrids(18, 25)->transform().localPosition(), vec3(18, 3, 25));
  EXPECT_TRUE(grid.MapGrids(18, 25)->MapCell_jump->active());
  MapGridEditScene& editor = *scenes.Cur<MapGridEditScene>();
  EXPECT_EQ(editor.GetCurMouseGridInfo(pixelOf(18, 25)), grid.MapGrids(18, 25));

  tap("地图");
  tap("保存");
  tap("新建");
  EXPECT_EQ(grid.cell(18, 25), GameMapDataInfo());
  tap("读取");
  EXPECT_EQ(grid.cell(18, 25), (GameMapDataInfo{2, 3}));
  EXPECT_TRUE(grid.MapGrids(18, 25)->MapCell_jump->active());

  tap("格子");
  tap("移动镜头");
  const vec3 before = CameraMove::Instance()->GetPosition();
  Finger().drag(pixelOf(18, 30), pixelOf(20, 24));
  EXPECT_NE(CameraMove::Instance()->GetPosition(), before);
  EXPECT_EQ(grid.cell(18, 30), GameMapDataInfo());

  GameMapData other;
  other.SizeH = other.SizeW = 2;
  other.MapInfoList = {{}, {}, {2, 3}, {}};
  editor.LoadGameMapGrid(other);
  EXPECT_EQ(grid.MapGrids(1, 0)->transform().localPosition(), vec3(1, 3, 0));

  other.MapGridInfoName = "map_grid_show";
  editor.LoadGameMapGrid(other);
  ground().GridArray = {};
  findComponents<Panel_MapGridEditScript>().at(0)->ClearMapCahche();
  waitUntil([] { return ground().GridArray.find(0, 0) != nullptr; }, "the new ground");
}

}  // namespace Ostra
