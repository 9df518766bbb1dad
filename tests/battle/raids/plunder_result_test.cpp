#include "raids/PlunderResult.h"

#include <gtest/gtest.h>

namespace Ostra {
namespace {

// The service grants no loot if the defender got a new shield during the raid, for example.
TEST(PlunderResult, LootThatTheServiceDoesNotGrantIsRemoved) {
  const auto calculated = [] { return PlunderResult{.PlunderGoldNum = 900, .PlunderFoodNum = 300}; };
  PlunderResult raid = calculated();
  raid.take(
      parseJson(R"({"honor": 30, "reqs": [{"catalog": "Honor", "type": "Honor", "num": 30}], "heroMasteryExp": 5})",
          "an answer"));
  EXPECT_EQ(raid.PlunderGoldNum, 0);
  EXPECT_EQ(raid.PlunderFoodNum, 0);

  PlunderResult camp = calculated();
  camp.takeSpoils(
      parseJson(R"({"honor": 0, "addReqVOs": [{"catalog": "Gold", "type": "Gold", "num": 7}], "addMasteryExp": 0})",
          "an answer"));
  EXPECT_EQ(camp.PlunderGoldNum, 7);
  EXPECT_EQ(camp.PlunderFoodNum, 0);
}

}  // namespace
}  // namespace Ostra
