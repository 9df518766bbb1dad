#include <gtest/gtest.h>

#include "GroundTest.h"
#include "ground/PathFinder.h"

namespace Ostra::Game::AI {
namespace {

class PathTest : public GroundTest {
protected:
  static ByteMatrix grid(const std::vector<std::string>& rows) {
    ByteMatrix costs(static_cast<int32_t>(rows.size()), static_cast<int32_t>(rows[0].size()));
    for (int32_t x = 0; x < costs.width(); ++x)
      for (int32_t y = 0; y < costs.height(); ++y)
        costs.set(x, y, static_cast<uint8_t>(rows[static_cast<size_t>(x)][static_cast<size_t>(y)] - '0'));
    return costs;
  }
  static std::string text(const std::vector<PathFinderNode>& way) {
    std::string result;
    for (const PathFinderNode& node : way) result += fmt::format("{}{} ", node.X, node.Y);
    return result;
  }
};

TEST_F(PathTest, PathAvoidsBlockedAndExpensiveCells) {
  const ByteMatrix costs = grid({"1111", "0001", "1911", "1111"});
  PathFinderFast finder(&costs);
  finder.SearchLimit = 3000;
  finder.Diagonals = false;
  const auto way = finder.FindPath({0, 0}, {3, 0});
  EXPECT_EQ(text(way), "30 31 32 22 23 13 03 02 01 00 ");
  EXPECT_EQ(way.front().G, 9);
  EXPECT_EQ(text(finder.FindPath({2, 2}, {2, 2})), "22 ");
  finder.SearchLimit = 3;
  EXPECT_TRUE(finder.FindPath({0, 0}, {3, 0}).empty()) << "the search exceeds its limit of cells";
}

TEST_F(PathTest, PathFinderCanBeReused) {
  const ByteMatrix costs = grid({"1111", "1111", "1111", "1111"});
  PathFinderFast finder(&costs);
  for (int i = 0; i < 600; ++i) ASSERT_EQ(finder.FindPath({i % 4, 0}, {2, 3}).size(), 4u) << i;
}

TEST_F(PathTest, NoPathLeadsOutsideTheGrid) {
  const ByteMatrix costs(8, 8, 1);
  PathFinderFast finder(&costs);
  EXPECT_TRUE(finder.FindPath({-1, 0}, {3, 3}).empty());
  EXPECT_TRUE(finder.FindPath({0, 0}, {3, 8}).empty());
}

TEST_F(PathTest, HeavyDiagonalsSettingRaisesTheCostOfDiagonalSteps) {
  ByteMatrix costs(2, 2, 100);
  PathFinderFast finder(&costs);
  finder.HeavyDiagonals = true;
  finder.SearchLimit = 3000;
  EXPECT_EQ(finder.FindPath({0, 0}, {1, 1}).front().G, 141);
}

}  // namespace
}  // namespace Ostra::Game::AI
