#include "../PlayerTest.h"
#include "account/CommonMessageHandle.h"
#include "account/GameHelper.h"
#include "guide/GotoManager.h"
#include "state/BattleHooks.h"
#include "tables/ExcelData.h"
#include "tables/GotoTableItem.h"
#include "town/BuildingBuilder.h"
#include "town/PlayerScene.h"

namespace Ostra {
namespace {

// Where a row of the table Goto leads: to a screen, to a selected building, or to a message why it can't be followed.
struct GotoCase {
  const char *row, *screen = nullptr, *building = nullptr, *refusal = nullptr;
};
constexpr GotoCase kEnds[] = {
    {"Goto_UnlockPosition", "Panel_Feat"},
    {"Goto_GoldMine", nullptr, "GoldMine"},
    {"Goto_TownHall", nullptr, "TownHall"},
    {"Goto_TrainHero", nullptr, "TrainHero"},
    {"Goto_FeiTing", "Panel_Shop"},  // the player has no airship yet
    {"Goto_Shop", "Panel_NormalShop"},
    {"Goto_BuildFeiTing", "Panel_Shop"},
    {"Goto_ReCharge", "Panel_ReCharge"},
    {"Goto_Tree", nullptr, "Tree"},
    {"Goto_HeroLevelUp", "Dialog_HeroLevelupInfo"},
    {"Goto_HeroStarUp", "Dialog_HeroAdvance"},
    {"Goto_WorldMap", "Panel_WorldMap"},
    {"Goto_Hall", "Panel_InternalView"},
    {"Goto_Altar", nullptr, nullptr, "城主达到8级后开启。"},
    {"Goto_OilWell", nullptr, "OilWell"},
    {"Goto_Draft", "Panel_Shop"},
    {"Goto_Market", "Panel_Shop"},
    {"Goto_Heroes", "Dialog_HeroListUI"},
    {"Goto_Spoils", "Panel_Spoil"},
    {"Goto_Stronger_Level", "Dialog_HeroLevelupInfo"},
    {"Goto_Stronger_Star", "Dialog_HeroAdvance"},
};

// Tests how the game leads the player to a screen or a building by a row of the table Goto.
class GotoTest : public PlayerTest {
protected:
  static GotoManager& ways() { return GotoManager::Instance(); }

  void walk(const GotoCase& end) {
    SCOPED_TRACE(end.row);
    int reached = 0;
    ways().Goto(end.row, [&] { ++reached; });
    waitUntil([] { return !ways().IsGotoing(); }, std::string("the end of ") + end.row);
    EXPECT_EQ(reached, end.refusal ? 0 : 1);
    if (end.screen) EXPECT_TRUE(sees(end.screen));
    if (end.building) {
      ASSERT_TRUE(BuildingBuilder::Instance()->GetSelectBuilding());
      EXPECT_EQ(BuildingBuilder::Instance()->GetSelectBuilding()->data->CodeName, end.building);
    }
    if (end.refusal) waitFor(end.refusal);
  }
};

TEST_F(GotoTest, EachRowLeadsToItsPlaceFromEveryScene) {
  enterCity();
  const auto city = [] { return KvLib::GameSceneManager::Instance().Cur<PlayerScene>(); };
  const struct {
    const char* name;
    std::function<void()> go;
  } kPlaces[] = {
      {"the city", [&] { ways().Goto("Goto_TownHall"); }},
      {"the hall", [&] { city()->ChangeToInternal(); }},
      {"the arena",
          [&] {
            PlayerScene::ChangeToBattleScene(BattleModeType::Arena);
            waitFor("Panel_Arena/Text_Place");
          }},
      {"another player's city",
          [&] {
            CommonMessageHandle::Instance().RequestVisitPlayer(1'000'000'900, false, "");
            waitFor("Panel_PlayerMainView/Button_Home");
          }},
  };
  ASSERT_EQ(std::size(kEnds), ExcelData::GetGotoDic().size());
  for (const auto& place : kPlaces) {
    SCOPED_TRACE(place.name);
    for (const GotoCase& end : kEnds) {
      if (!city() || end.row != kEnds->row) ways().Goto("Goto_TownHall");
      waitUntil([] { return !ways().IsGotoing(); }, "the return to the city");
      place.go();
      waitUntil([] { return !ways().IsGotoing(); }, "the place from which the row is followed");
      walk(end);
    }
  }
}

TEST_F(GotoTest, LevelUpLeadsToAHeroThatCanLevelUp) {
  JsonObject heroes = tavern({"Her_yunque", "Her_tiechui", "Her_liehuo"});
  heroes["heros"].as_array()[1].as_object()["level"] = 3;  // the others can't exceed the player's level
  enterCity(writeJson(JsonObject{{"level", 9}, {"exp", 5000}, {"gold", 20000}, {"instances", JsonArray{heroes}}}));
  ways().Goto("Goto_Stronger_Level");
  EXPECT_EQ(read("Dialog_HeroLevelupInfo/Text_Title"), "铁锤");
}

TEST_F(GotoTest, TaskBarLeadsToTheNextStage) {
  enterCity();
  EXPECT_EQ(read("MainTaskBar/Text_Next"), "下一关：桃林");
  tap("MainTaskBar/Button_Next");
  waitFor("Panel_WorldMap");
}

// After each interruption, the next Goto must work.
TEST_F(GotoTest, InterruptedGotoDoesntBlockTheNextGoto) {
  enterCity();
  std::vector<bool> told;
  ways().OnGotoStatusChange += [&](bool isUnderWay) { told.push_back(isUnderWay); };

  ways().Goto("Goto_Shop");
  ways().Goto("Goto_TownHall");  // refused, because the first Goto hasn't ended
  EXPECT_TRUE(log.take("当前正在跳转中"));
  PlayerScene::Enter();  // reloads the city before the shop has opened, which interrupts the first Goto
  waitUntil([] { return !ways().IsGotoing(); }, "the end of the interrupted row");
  walk(kEnds[2]);

  ways().Goto("Goto_Shop");
  GameHelper::LogoutAndReloadLoginScene();
  EXPECT_FALSE(ways().IsGotoing());
  ASSERT_EQ(goOn(), kInTheGame);
  walk(kEnds[0]);
  EXPECT_EQ(told, (std::vector<bool>{true, false, true, false, true, false, true, false}));
}

}  // namespace
}  // namespace Ostra
