#include "rules/Production.h"
#include "WorldTest.h"

namespace Ostra::rules {

using std::chrono::hours, std::chrono::seconds;

constexpr WallTime kNoon = WallTime(hours(12));

TEST(Production, ProductionGrowsWithTimeUpToTheCapacity) {
  struct Case {
    Producer producer;
    int32_t stored;
    seconds passed;
    ProductionSpeedUp speedUp;
    ResourceAmountModifier raise;
    int32_t holds;
  };
  const ProductionSpeedUp halfFaster{kNoon - hours(1), kNoon + hours(1), 0.5f};
  const Case cases[] = {
      {{1, 100}, 0, seconds(3599), {}, {}, 0}, {{1, 100}, 7, seconds(3600), {}, {}, 8},
      {{100, 1000}, 0, hours(1), halfFaster, {}, 150},
      {{100, 1000}, 0, hours(2), halfFaster, {}, 250},     // the speed-up ends after one hour
      {{20'000, 900'000}, 0, hours(30), {}, {}, 600'000},  // the intermediate result exceeds 32 bits
      {{100, 120}, 50, hours(10), {}, {}, 120}, {{100, 1000}, 0, hours(1), {}, {10, 0.5f, 0}, 165},
      {{100, 1000}, 5, hours(9), {}, {0, 0, 70},
          75},  // ResourceAmountModifier::set is 70 and replaces the produced amount
  };
  for (const Case& each : cases)
    EXPECT_EQ(produced(each.producer, each.stored, kNoon, kNoon + each.passed, each.speedUp, each.raise), each.holds);

  EXPECT_EQ(hourlyOutput(100, 0, {10, 0.5f, 0}), 165);
  EXPECT_EQ(hourlyOutput(100, 0.5f, {0, 0.2f, 0}), 180);
  EXPECT_EQ(secondsToFull({100, 1000}, 950), 1800);
  EXPECT_EQ(secondsToFull({0, 1000}, 0), 0);
  EXPECT_EQ(sinceAfterUpgrade(kNoon, kNoon + hours(1), kNoon + hours(3)), kNoon + hours(2));
}

}  // namespace Ostra::rules
