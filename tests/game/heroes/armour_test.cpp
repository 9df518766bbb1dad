#include "../PlayerTest.h"

namespace Ostra {
namespace {

using ArmourTest = PlayerTest;

// The player wears one of three iron helmets and also owns a golden one.
TEST_F(ArmourTest, OnlySpareArmourIsBrokenUpAfterConfirmation) {
  enterCity(R"({"level": 9, "userArmour": {"places": {
          "1": {"level": 1, "stars": 0, "piece": 5}, "2": {"level": 1, "stars": 0, "piece": 0},
          "3": {"level": 1, "stars": 0, "piece": 0}, "4": {"level": 1, "stars": 0, "piece": 0}},
      "pieces": [{"instanceId": 5, "codeName": "Arm_tou_2"}, {"instanceId": 6, "codeName": "Arm_tou_4"},
          {"instanceId": 7, "codeName": "Arm_tou_2"}, {"instanceId": 8, "codeName": "Arm_tou_2"}]}})");
  const std::string kAsks = "分解闲置: 把铁战盔、铁战盔分解掉？会得到：\n铁战盔碎片 +10\n铁战盔碎片 +10 [取消] [确定]";
  tap("Panel_PlayerMainView/Button_Bag");
  tap("Dialog_Bag/Button_Armour");
  tapFirst("Panel_UserArmor/Box/List_Offers", "Button_Extra");
  for (const char* const answer : {"取消", "确定"}) {
    tap("Dialog_UserArmorList/Button_OK");
    EXPECT_EQ(message(), kAsks);
    tap(answer);
  }
  waitUntil([this] { return !sees("Dialog_UserArmorList/Button_OK"); }, "nothing to break up");
  EXPECT_TRUE(sees("金战盔"));
  EXPECT_TRUE(sees("铁战盔"));
}

TEST_F(ArmourTest, EmptyArmourSlotShowsTheGainOfItsNextLevel) {
  enterCity(R"({"level": 9, "gold": 9000})");
  tap("Panel_PlayerMainView/Button_Bag");
  tap("Dialog_Bag/Button_Armour");
  for (const char* const gain : {"+0% → <color=#87FF7E>+5%</color>", "+5% → <color=#87FF7E>+10%</color>"}) {
    waitFor(std::string("还空着。以后穿在这里的盔甲，属性") + gain);
    tapFirst("Panel_UserArmor/Box/List_Offers", "Button_Take");
  }
}

// The slot has the highest level of its stars. The player can't pay for the next star yet.
TEST_F(ArmourTest, ArmourSlotShowsThePriceOfTheNextStar) {
  enterCity(R"({"level": 60, "userArmour": {"places": {
          "1": {"level": 20, "stars": 0, "piece": 0}, "2": {"level": 1, "stars": 0, "piece": 0},
          "3": {"level": 1, "stars": 0, "piece": 0}, "4": {"level": 1, "stars": 0, "piece": 0}}, "pieces": []}})");
  tap("Panel_PlayerMainView/Button_Bag");
  tap("Dialog_Bag/Button_Armour");
  waitFor("升星");
}

TEST_F(ArmourTest, MissingFragmentsTellWhereThePlayerGetsThem) {
  enterCity(R"({"level": 9})");
  tap("Panel_PlayerMainView/Button_Bag");
  tap("Dialog_Bag/Button_Armour");
  tapFirst("Panel_UserArmor/Box/List_Offers", "Button_Extra");
  tapFirst("Dialog_UserArmorList/Box/List_Things", "Button_Card");
  EXPECT_THAT(read("Dialog_ItemParticulars/Text_Context"), testing::EndsWith("来源：远征"));
}

}  // namespace
}  // namespace Ostra
