#include "../PlayerTest.h"
#include "core/KvEventManager.h"
#include "rules/Days.h"
#include "service/requests/Activities.h"
#include "state/HintSystemManager.h"
#include "ui/Screens.h"
#include "viewmodels/FeatViewModel.h"

namespace Ostra {
namespace {

// A red dot leads the player to something new or to something that they can do. It disappears when nothing is left.
class RedDots : public PlayerTest {
protected:
  static bool hasDot(const char* name) {
    const Ref<Object> marked = findObject(name);
    const Ref<Object> dot = marked ? marked->child("RedHintView/PointHintObj") : nullptr;
    return dot && dot->activeInTree();
  }
  void upgradeTownHall() {
    const int32_t before = levelOf("TownHall");
    tapBuilding("TownHall");
    tap("升级");
    tap("Dialog_BuildingUpgrade/Button_OK");
    pass(std::chrono::minutes(10));
    waitUntil([&] { return levelOf("TownHall") == before + 1; }, "the new level");
  }
};

TEST_F(RedDots, NewBuildingsAreMarkedUntilTheirPageIsOpen) {
  enterCity(R"({"gold": 9000})");
  EXPECT_FALSE(hasDot("Button_Build"));
  upgradeTownHall();  // level 2 unlocks buildings of two categories
  waitUntil([] { return hasDot("Button_Build"); }, "the dot at the shop");
  tap("Panel_PlayerMainView/Button_Build");
  waitUntil([] { return hasDot("Tab_Function") && hasDot("Tab_Defense"); }, "the dots at the tabs");
  tap("Panel_Shop/Tab_Function");
  EXPECT_FALSE(hasDot("Tab_Function"));
  EXPECT_TRUE(hasDot("Button_Build"));
  tap("Panel_Shop/Tab_Defense");
  EXPECT_FALSE(hasDot("Button_Build"));
}

TEST_F(RedDots, NewCampIsMarkedAtOnceAndOnlyUntilItIsSeen) {
  const auto openCamps = [this] {
    tap("Panel_PlayerMainView/Button_Map");
    tap("Panel_WorldMap/Button_Affairs");  // they have a dot, too
    tap("Panel_WorldMap/Button_Camps");
    close("Panel_WorldMap");
  };
  enterCity(R"({"level": 6, "exp": 1500, "gold": 20000, "food": 20000, "instances": [
      {"instanceId": 10000, "level": 2}, {"codename": "FeiTing", "pos": {"x": 15, "y": 14}}]})");
  openCamps();
  EXPECT_FALSE(hasDot("Button_Map"));
  upgradeTownHall();
  waitUntil([] { return hasDot("Button_Map"); }, "the dot for the second camp");
  openCamps();
  EXPECT_FALSE(hasDot("Button_Map"));
  leave();
  ASSERT_EQ(goOn(), kInTheGame);
  step(10);
  EXPECT_FALSE(hasDot("Button_Map"));
}

TEST_F(RedDots, ReachedGoalOfAnActivityIsMarkedAtOnce) {
  while (WeekEvent::ofWeek(rules::weekOf(wallTime)) != WeekEvent::kCost) wallTime += std::chrono::days(7);
  // The gifts for new players end at level 20.
  enterCity(R"({"level": 20, "exp": 45200, "gem": 5000,
      "instances": [{"codename": "Market", "pos": {"x": 11, "y": 12}}]})");
  EXPECT_FALSE(hasDot("Button_Activity"));
  tapBuilding("Market");
  tap("商店");
  for (int spent = 0; spent < 100; spent += 10) {
    EXPECT_FALSE(hasDot("Button_Activity"));
    tapFirst("Panel_NormalShop/Box/List_Offers", "Button_Take");
    close("Panel_GetItem");
  }
  waitUntil([] { return hasDot("Button_Activity"); }, "the dot for 100 spent gems");
}

// The hall opens this screen before the city has a button for it.
TEST_F(RedDots, PageWithQuestionsIsMarkedOnlyIfItIsUnlocked) {
  for (const int level : {1, 3}) {
    enterCity(fmt::format(R"({{"level": {}}})", level));
    screens().Show("Panel_Feat");
    waitFor("Panel_Feat/Tab_Questions");
    step(10);
    EXPECT_EQ(hasDot("Tab_Questions"), level == 3) << level;
  }
}

// In the hall, the main view is closed, which otherwise updates the dots.
TEST_F(RedDots, RankIsMarkedInTheHallUntilThePromotion) {
  enterCity(writeJson(warrior({{"level", 6}, {"exp", 700}})));
  tap("Panel_PlayerMainView/Button_Hall");
  waitFor("Panel_InternalView");
  screens().Show("Panel_Feat");
  waitUntil([] { return hasDot("Tab"); }, "the dot at the ranks");
  tap("Panel_Feat/Button_OK");
  close("Panel_GetItem");
  for (int rank = 1; rank <= 2; ++rank) {
    EXPECT_TRUE(hasDot("Tab")) << "the player can still choose a reward of rank " << rank;
    tap("Panel_Feat/Gain_1/Button_Gain");
    tap("Dialog_MessageUI/Button_OK");
    close("Panel_GetItem");
  }
  EXPECT_FALSE(hasDot("Tab"));
}

TEST_F(RedDots, TalentsAreMarkedWhileThePlayerCanLearnOne) {
  enterCity(R"({"level": 6, "exp": 2000, "gold": 9000})");
  tap("Panel_PlayerMainView/Button_Feat");
  waitUntil([] { return hasDot("Tab_Talents"); }, "the dot at the talents");
  tap("天赋");
  EXPECT_TRUE(hasDot("Tab_Talents"));
  for (const char* const talent : {"ResProduce", "UnitHP", "UnitAttack"}) FeatViewModel::learn(talent);
  EXPECT_FALSE(hasDot("Tab_Talents"));
  HintSystemManager::Instance().Clear();  // removes the dots for the other pages
  KvEventManager::Inst().CallEvent("Panel_Feat.ShowButtonHint");
  EXPECT_FALSE(hasDot("Button_Feat"));
}

}  // namespace
}  // namespace Ostra
