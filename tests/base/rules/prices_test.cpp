#include "rules/Prices.h"
#include "WorldTest.h"
#include "tables/ContentTables.h"
#include "tables/ExcelData.h"

namespace Ostra::rules {

class Prices : public WorldTest {
protected:
  Prices() { loadTables(); }
};

// Uses the prices of content/tables/globals.tsv.
TEST_F(Prices, GemPriceRisesInStepsAndRoundsHalvesToEven) {
  const auto time = [](double seconds) { return gemsForTime(seconds, ExcelData::GetglobalsDic()); };
  EXPECT_EQ(time(59.9), 1);
  EXPECT_EQ(time(60), 1);
  EXPECT_EQ(time(60 + 180 * 1.5), 2);  // 1 + 1.5 gems are rounded to 2
  EXPECT_EQ(time(60 + 180 * 2.5), 4);  // 1 + 2.5 gems are rounded to 4
  EXPECT_EQ(time(3600), 20);
  EXPECT_EQ(time(604'800), 980);  // exactly one week still has the price of the previous step
  EXPECT_EQ(time(604'801), 1000);

  const auto resources = [](double amount) { return gemsForResources(amount, ExcelData::GetglobalsDic()); };
  EXPECT_EQ(resources(99), 1);
  EXPECT_EQ(resources(1450), 6);
  EXPECT_EQ(resources(10'000'000), 3000);
}

TEST_F(Prices, FinishingAConstructionEarlyIsFreeInItsLastMinutesExceptForTheGate) {
  const auto gems = [](const char* building, double seconds) {
    return gemsToFinish(building, seconds, ExcelData::GetglobalsDic());
  };
  EXPECT_EQ(gems("Work", 299), 0);
  EXPECT_EQ(gems("Work", 3600), 20);
  EXPECT_EQ(gems("Gate", 59), 1);
  EXPECT_EQ(gems("Gate", 0), 0);

  loadTable("globals", "ListID NumberValue\nHERO_MIDTIME 10000");
  EXPECT_THROW(gems("Work", 299), Error);
}

}  // namespace Ostra::rules
