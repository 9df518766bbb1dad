#include "GroundTest.h"
#include "ground/RectBuilder.h"

namespace Ostra {
namespace {

ByteMatrix mask(const std::vector<std::string>& rows) {
  ByteMatrix result(static_cast<int32_t>(rows.size()), static_cast<int32_t>(rows[0].size()));
  for (int32_t x = 0; x < result.width(); ++x)
    for (int32_t y = 0; y < result.height(); ++y)
      result.set(x, y, rows[static_cast<size_t>(x)][static_cast<size_t>(y)] == '#');
  return result;
}

TEST(RectBuilderTest, FewRectanglesCoverWhatIsMarked) {
  using Mode = RectBuilder::SplitMode;
  struct Case {
    std::vector<std::string> rows;
    Mode mode;
    int32_t border;
    size_t triangles, vertices, lines;
  };
  for (const Case& c : {Case{{"...", "...", "..."}, Mode::Rect, 0, 0, 0, 0}, {{"...", ".#.", "..."}, Mode::Rect, 1, 2, 4, 4},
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

TEST(RectBuilderTest, FreeCellsAreCoveredWhereTheGroundAllowsIt) {
  RectBuilder builder(2, 2, 0, true);
  builder.SetGround(mask({"##", ".."}));
  builder.SetData(mask({"#.", ".."}));
  builder.SetBasePoint({10, 0, 20});
  const RectBuilder::Triangles area = builder.BuildTriangles(RectBuilder::SplitMode::Rect, 0);
  EXPECT_EQ(area.vertices[1], vec3(9.5f, 0.2f, 20.5f));
}

}  // namespace
}  // namespace Ostra
