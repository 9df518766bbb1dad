#include "../PlayerTest.h"

namespace Ostra {

class CityEffectsTest : public PlayerTest {};

TEST_F(CityEffectsTest, NewHeroIsShownUntilATap) {
  enterCity("{}");
  tapBuilding("TrainHero");
  tap("招募");
  tapFirst("Panel_RecruitUI/Box/List_Ways", "Button_Take");
  waitFor("Panel_HeroComes");
  tap("Panel_HeroComes");
  EXPECT_FALSE(sees("Panel_HeroComes"));
  EXPECT_TRUE(isInReach("Dialog_HeroDetailInfoUI/Button_Close"));
}

TEST_F(CityEffectsTest, TownHallUpgradeShowsTheNewLevelForAMoment) {
  enterCity(R"({"gold": 19000, "food": 19000, "level": 6})");
  tapBuilding("TownHall");
  tap("升级");
  tap("Dialog_BuildingUpgrade/Button_OK");
  pass(std::chrono::minutes(10));
  EXPECT_EQ(read("Panel_HallRisen/Text_Level"), "1级 → 2级");
  frames(90, 1. / 30);
  EXPECT_TRUE(sees("Panel_HallRisen"));
  frames(40, 1. / 30);
  EXPECT_FALSE(sees("Panel_HallRisen"));
}

TEST_F(CityEffectsTest, CollectedGoldFliesToItsCounter) {
  enterCity("{}");
  frames(60, 1. / 30);  // the gold counter doesn't animate changes in the first two seconds
  const std::string kGold = "Panel_PlayerMainView/Cost_Gold/Text_Count";
  const std::string before = read(kGold);
  pass(std::chrono::minutes(60));
  tapBuilding("GoldMine");
  waitFor("Panel_PlayerMainView/Image_Gain");
  const std::string meanwhile = read(kGold);
  EXPECT_NE(meanwhile, before);
  frames(60, 1. / 30);
  EXPECT_FALSE(sees("Panel_PlayerMainView/Image_Gain"));
  EXPECT_NE(read(kGold), meanwhile);
}

}  // namespace Ostra
