#include "GameTablesOfContent.h"
#include "fight/WinningCurve.h"
#include "pack/WinningLevels.h"
#include "rules/Stages.h"
#include "tables/PVE_Challenge_MissionTableItem.h"
#include "tables/PVE_LEVELTableItem.h"
#include "tables/PlunderStageTableItem.h"
#include "tables/StageEventTableItem.h"
#include "tables/StageTableItem.h"
#include "world/Random.h"

namespace Ostra {
namespace {

// The world map shows the player's combat power once for all stages of a table, so they must let the same number of
// heroes fight.
template <class Row>
void expectMeasured(const WinningLevels& strengths) {
  const auto stages = tablesOfContent().get<Row>();
  for (const Row& row : stages) {
    EXPECT_TRUE(strengths.knows(row.ListID.str())) << row.ListID.view() << ": see tools/fight/README.md";
    EXPECT_EQ(rules::mostHeroes(row), rules::mostHeroes(*stages.begin())) << row.ListID.view();
  }
}

// Without a measurement, the recommended combat power of a stage is a guess.
TEST(Strengths, EachStageIsMeasured) {
  const WinningLevels strengths("content/strengths.txt");
  expectMeasured<PVE_Challenge_MissionTableItem>(strengths);
  expectMeasured<PVE_LEVELTableItem>(strengths);
  expectMeasured<PlunderStageTableItem>(strengths);
  expectMeasured<StageEventTableItem>(strengths);
  for (const StageTableItem& row : tablesOfContent().get<StageTableItem>())
    if (rules::isInCampaign(row)) EXPECT_TRUE(strengths.knows(row.ListID.str())) << row.ListID.view();
}

TEST(Strengths, WinningLevelsAreFoundWithFewBattles) {
  struct Case {
    double half, slope;  // the heroes' chance to win is a logistic curve
    int32_t expectedHalf, expectedSafe;
  };
  constexpr Case kCases[] = {{14, 0.5, 14, 17}, {6.5, 1, 6, 8}, {40, 0.3, 40, 45}, {-30, 1, 1, 1}, {200, 1, 60, 60}};
  constexpr double kHalf = 0.5, kSafe = 0.8;
  constexpr int32_t kBattles = 100, kTolerance = 2;
  for (const Case& each : kCases) {
    Random luck(1);
    WinningCurve curve;
    for (int32_t battle = 0; battle < kBattles; ++battle) {
      const int32_t level = curve.levelFor(battle % 2 == 0 ? kHalf : kSafe);
      curve.learn(level, luck.belowOne() < 1 / (1 + std::exp((each.half - level) * each.slope)));
    }
    EXPECT_NEAR(curve.levelFor(kHalf), each.expectedHalf, kTolerance) << each.half;
    EXPECT_NEAR(curve.levelFor(kSafe), each.expectedSafe, kTolerance) << each.half;
  }
}

}  // namespace
}  // namespace Ostra
