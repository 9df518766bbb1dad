#include "GroundTest.h"
#include "ground/GameMapLibs.h"
#include "ground/Gates.h"
#include "ground/SceneHoldAreaDrawer.h"
#include "scenes/GameSceneManager.h"
#include "state/BattleHooks.h"

namespace Ostra {
namespace {

ByteMatrix mask(const std::vector<std::string>& rows) {
  ByteMatrix result(static_cast<int32_t>(rows.size()), static_cast<int32_t>(rows[0].size()));
  for (int32_t x = 0; x < result.width(); ++x)
    for (int32_t y = 0; y < result.height(); ++y)
      result.set(x, y, rows[static_cast<size_t>(x)][static_cast<size_t>(y)] == '#');
  return result;
}

TEST(RectBuilderTest, MarkedCellsAreCoveredByFewRectangles) {
  using Mode = RectBuilder::SplitMode;
  struct Case {
    std::vector<std::string> rows;
    Mode mode;
    int32_t border;
    size_t triangles, vertices, lines;
  };
  for (const Case& c :
      {Case{{"...", "...", "..."}, Mode::Rect, 0, 0, 0, 0}, {{"...", ".#.", "..."}, Mode::Rect, 1, 2, 4, 4},
          {{"###", "###"}, Mode::Square, 0, 6, 8, 4}, {{"###", "###"}, Mode::Rect, 0, 2, 4, 4},
          {{"#.", ".#"}, Mode::Rect, 0, 4, 7, 8}, {{"##", "#."}, Mode::Rect, 0, 4, 7, 6}}) {
    SCOPED_TRACE(c.rows[0] + (c.mode == Mode::Rect ? " rectangles" : " squares"));
    RectBuilder builder(static_cast<int32_t>(c.rows.size()), static_cast<int32_t>(c.rows[0].size()), c.border);
    builder.SetData(mask(c.rows));
    const RectBuilder::Triangles area = builder.BuildTriangles(c.mode, 3);
    EXPECT_EQ(area.triangles.size(), 3 * c.triangles);
    EXPECT_EQ(area.vertices.size(), c.vertices);
    EXPECT_EQ(builder.BuildBorders().size(), 2 * c.lines);
    for (const vec3 vertex : area.vertices) EXPECT_FLOAT_EQ(vertex.y, 3.2f);
  }
}

TEST(RectBuilderTest, InvertedMaskCoversFreeCells) {
  RectBuilder builder(2, 2, 0, true);
  builder.SetGround(mask({"##", ".."}));
  builder.SetData(mask({"#.", ".."}));
  builder.SetBasePoint({10, 0, 20});
  const RectBuilder::Triangles area = builder.BuildTriangles(RectBuilder::SplitMode::Rect, 0);
  EXPECT_EQ(area.vertices[1], vec3(9.5f, 0.2f, 20.5f));
}

TEST(GameMapLibsTest, BuildingsFitOnlyOnFreeCells) {
  std::vector<IGridInfo> cells(9);
  IGridRect rect{.SizeW = 3, .SizeH = 3};
  for (int32_t i = 0; i < 9; ++i) {
    cells[static_cast<size_t>(i)] = {i / 3, i % 3};
    rect.MapGrids.push_back(&cells[static_cast<size_t>(i)]);
  }
  IBuilding house{.GridInfo = &cells[0], .GridRect = &rect, .SizeW = 1, .SizeH = 2};
  cells[0].Building = cells[1].Building = &house;
  EXPECT_FALSE(GameMapLibs::CanPlaceBuild(-1, 0, 1, 1, rect));
  EXPECT_FALSE(GameMapLibs::CanPlaceBuild(0, 1, 2, 2, rect));
  EXPECT_TRUE(GameMapLibs::CanPlaceBuild(1, 0, 2, 3, rect));
  EXPECT_TRUE(GameMapLibs::IsInBuilding(&house, 1, 2));
  EXPECT_FALSE(GameMapLibs::IsInBuilding(&house, 2, 2));
  std::string around;
  GameMapLibs::EachAroundBuilding(
      house, [&](IGridInfo* cell, int32_t, int32_t) { around += gridKey(cell->PX, cell->PY) + " "; });
  EXPECT_EQ(around, "0@2 1@0 1@1 ");
  EXPECT_EQ(GameMapLibs::GetGridHoldArray(rect)(0, 1), 1);
}

class OccupiedCellsTest : public GroundTest {
protected:
  // Returns the mask of the lowest terrace. '#': the cell is occupied.
  std::vector<std::string> occupiedRows(bool isExtendBorder) {
    const ByteMatrix& mask = helper->GetHoldArray(0, isExtendBorder);
    std::vector<std::string> rows;
    for (int32_t x = 0; x < mask.width(); ++x) {
      rows.emplace_back();
      for (int32_t y = 0; y < mask.height(); ++y) rows.back() += mask(x, y) ? '#' : '.';
    }
    return rows;
  }
};

TEST_F(OccupiedCellsTest, WithoutAGateOnlyBuildingsOccupyCells) {
  draw({"....", "..H.", "...."});
  const Ref<TestBuilding> house = build(0, 0, 1, 2);
  using Rows = std::vector<std::string>;
  EXPECT_EQ(occupiedRows(true), (Rows{"##..", "....", "...."}));
  Gates::IsHasGate(true);
  EXPECT_EQ(occupiedRows(true), (Rows{"####", "##.#", "####"}));
  Gates::IsHasGate(false);
  house->data = std::make_shared<BuildingData>();
  house->data->tid = BuildTID::GATEWALL;
  EXPECT_EQ(occupiedRows(true), (Rows{"....", "....", "...."}));
  house->data->tid = "Hut";
  EXPECT_EQ(occupiedRows(false), (Rows{"##..", "....", "...."}));
  ground().SelectBuilding = house;
  EXPECT_EQ(occupiedRows(false), (Rows{"....", "....", "...."})) << "a building that is being moved doesn't count";
  house->isDead = true;
  EXPECT_EQ(occupiedRows(true), (Rows{"....", "....", "...."}));
}

TEST_F(OccupiedCellsTest, OccupiedAreaIsShownAndFadesOut) {
  draw({"....", "....", "...."});
  build(1, 1, 1, 1);
  const Ref<SceneHoldAreaDrawer> drawer = SceneHoldAreaDrawer::CityHoldDrawer();
  using State = SceneHoldAreaDrawer::State;
  const Ref<LineDrawer> lines = Camera::main()->component<LineDrawer>();
  drawer->InitCityArea(false);
  drawer->ShowCityArea(1, 0.5f, false);
  framesUntil([&] { return !lines->Vertices().empty(); }, 0);
  EXPECT_EQ(lines->Vertices().size(), 8u);
  EXPECT_EQ(drawer->state(), State::Show);
  frames(12, 0.1);
  EXPECT_EQ(drawer->state(), State::Fadeout);
  drawer->FadeOut(9);  // ignored, because the area is already fading out
  frames(6, 0.1);
  EXPECT_EQ(drawer->state(), State::Hide);
  EXPECT_FALSE(lines->Active());
  drawer->FadeOut(1);
  EXPECT_EQ(drawer->state(), State::Hide);

  drawer->ShowCityArea(0, 0, false);
  frames(60, 0.1);
  EXPECT_EQ(drawer->state(), State::None) << "a duration of 0 means unlimited";
  drawer->FadeOut(0.2f);
  frames(2, 0.09);
  drawer->ShowCityArea(0, 0, false);
  frames(60, 0.1);
  EXPECT_EQ(drawer->state(), State::None) << "a new call cancels the fade";
  drawer->Flash();
  frames(60, 0.1);
  EXPECT_EQ(drawer->state(), State::Flash);
}

TEST_F(OccupiedCellsTest, CallbackRunsForEachHighlight) {
  draw({"....", "3333", "3333"});
  build(1, 1, 1, 1);
  const Ref<SceneHoldAreaDrawer> drawer = SceneHoldAreaDrawer::CityHoldDrawer();
  const Ref<LineDrawer> lines = Camera::main()->component<LineDrawer>();
  drawer->InitCityArea(false);
  int calls = 0;
  drawer->ShowDropArea = [&] { ++calls; };
  for (int highlight = 1; highlight <= 2; ++highlight) {
    lines->SetVertices({});
    drawer->ShowCityArea(0, 0, false);
    framesUntil([&] { return !lines->Vertices().empty(); }, 0);
    EXPECT_EQ(calls, highlight);
  }
}

// The area is also shown when the fight begins. Only later, the player may need the message.
TEST_F(OccupiedCellsTest, MessageExplainsTheDeploymentAreaFromTheSecondTimeOn) {
  constexpr const char* kMessage = "Panel_DriftMessage";
  struct Stage : KvLib::GameSceneBase {
    KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::PveScene; }
  };
  declare(kMessage, {.layer = UILayerType::TipLayer, .style = UIStyleType::Panel, .isClickMaskClose = true});
  draw({"...", "...", "..."});
  BattleHooks::Battle battle{.mapName = "Map3"};
  battleHooks().battle = [&] { return battle; };
  KvLib::GameSceneManager::Instance().LoadScene<Stage>();
  frames(100);
  helper->ShowDropArena(0);  // the fight hasn't begun yet, so this time doesn't count
  battle.running = true;
  helper->ShowDropArena(0);
  EXPECT_TRUE(helper->rectLine->object().active());
  EXPECT_FALSE(manager().IsShow(kMessage));
  helper->ShowDropArena(0);
  EXPECT_TRUE(manager().IsShow(kMessage));
}

TEST_F(OccupiedCellsTest, OccupiedCellsAreHighlightedAtTheHeightOfTheirTerrace) {
  draw({"....", "3333", "3333"});
  build(1, 1, 1, 1);
  occupiedRows(false);
  const Ref<SceneHoldAreaDrawer> lowest = SceneHoldAreaDrawer::CityHoldDrawer(), raised = lowest->layer2;
  const Ref<LineDrawer> lines = Camera::main()->component<LineDrawer>();
  const auto heightOf = [&](SceneHoldAreaDrawer& drawer, const std::function<void()>& show) {
    drawer.object().setActive(true);
    drawer.InitCityArea(false);
    lines->SetVertices({});
    show();
    framesUntil([&] { return !lines->Vertices().empty(); }, 0);
    return std::floor(lines->Vertices()[0].y - ground().MapCenter->transform.position().y);
  };
  EXPECT_EQ(heightOf(*raised, [&] { raised->ShowCityArea(0, 0, false); }), 3);
  EXPECT_EQ(heightOf(*lowest, [&] { lowest->Show(0, 0, helper->DataHight3, 3); }), 3);
  build(0, 1, 1, 1);
  lowest->layer2 = lowest->layer3 = nullptr;
  EXPECT_EQ(heightOf(*lowest, [&] { lowest->ShowCityArea(0, 0, false); }), 0)
      << "Show() changes the height only for one call";
}

}  // namespace
}  // namespace Ostra
