#include "tables/GemPrices.h"

#include "WorldTest.h"
#include "tables/ContentTables.h"

namespace Ostra {

class GemPricesTest : public WorldTest {};

TEST_F(GemPricesTest, GrowFromStepToStep) {
  loadTable("globals",
      "ListID NumberValue\nSPEED_UP_DIAMOND_COST_60_SECOND 1\nSPEED_UP_DIAMOND_DIVISOR_60_SECOND 3\n"
      "SPEED_UP_DIAMOND_COST_3600_SECOND 20\nSPEED_UP_DIAMOND_DIVISOR_3600_SECOND 6\n"
      "SPEED_UP_DIAMOND_COST_86400_SECOND 260\nSPEED_UP_DIAMOND_DIVISOR_86400_SECOND 12\n"
      "SPEED_UP_DIAMOND_COST_604800_SECOND 1000\nSPEED_UP_DIAMOND_DIVISOR_604800_SECOND 20\n"
      "RESOURCE_DIAMOND_COST_100 1\nRESOURCE_DIAMOND_COST_1000000 600\nRESOURCE_DIAMOND_DIVISOR_1000000 3750");
  const std::pair<double, int32_t> waits[] = {{-5, 1}, {NAN, 1}, {59.9, 1}, {60, 1}, {60 + 2.5 * 180, 4},  // 3.5
      {60 + 1.5 * 180, 2},  // 2.5: halves to even
      {3600, 20}, {86400, 260}, {604800, 980}, {604800.5, 1000}};
  for (const auto& [seconds, gems] : waits) EXPECT_EQ(GameUtility::Time2Gem(seconds), gems) << seconds;
  EXPECT_EQ(GameUtility::Res2Gem(5), 1);
  EXPECT_EQ(GameUtility::Res2Gem(10'000'000), 600 + 2400);
}

}  // namespace Ostra
