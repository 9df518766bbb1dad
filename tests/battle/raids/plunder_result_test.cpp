#include "raids/PlunderResult.h"

#include <gtest/gtest.h>

namespace Ostra {
namespace {

TEST(PlunderResult, AnswerReplacesOnlyTheAmountsThatItContains) {
  const auto calculated = [] { return PlunderResult{.PlunderGoldNum = 900, .PlunderFoodNum = 300}; };
  PlunderResult raid = calculated();
  raid.take(
      parseJson(R"({"honor": 30, "reqs": [{"catalog": "Honor", "type": "Honor", "num": 30}], "heroMasteryExp": 5})",
          "an answer"));
  EXPECT_EQ(raid.PlunderGoldNum, 900);
  EXPECT_EQ(raid.PlunderFoodNum, 300);

  PlunderResult camp = calculated();
  camp.takeSpoils(
      parseJson(R"({"honor": 0, "addReqVOs": [{"catalog": "Gold", "type": "Gold", "num": 7}], "addMasteryExp": 0})",
          "an answer"));
  EXPECT_EQ(camp.PlunderGoldNum, 7);
  EXPECT_EQ(camp.PlunderFoodNum, 300);
}

}  // namespace
}  // namespace Ostra
