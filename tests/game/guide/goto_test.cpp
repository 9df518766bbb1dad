#include "../PlayerTest.h"
#include "account/CommonMessageHandle.h"
#include "account/GameHelper.h"
#include "guide/GotoManager.h"
#include "state/BattleHooks.h"
#include "tables/ExcelData.h"
#include "tables/GotoTableItem.h"
#include "town/BuildingBuilder.h"
#include "town/PlayerScene.h"
#include "ui/Screens.h"

namespace Ostra {
namespace {

// What a row of the table Goto must do: open a screen, select a building, or show a message that explains the refusal.
struct GotoCase {
  const char *row, *screen = nullptr, *building = nullptr, *refusal = nullptr;
};
constexpr GotoCase kGotoCases[] = {
    {"Goto_UnlockPosition", "Panel_Feat"},
    {"Goto_GoldMine", nullptr, "GoldMine"},
    {"Goto_TownHall", nullptr, "TownHall"},
    {"Goto_TrainHero", nullptr, "TrainHero"},
    {"Goto_FeiTing", "Panel_Shop"},  // the player has no airship yet, so the shop opens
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
  static GotoManager& gotoManager() { return GotoManager::Instance(); }

  void expectGoto(const GotoCase& end) {
    SCOPED_TRACE(end.row);
    int reached = 0;
    gotoManager().Goto(end.row, [&] { ++reached; });
    waitUntil([] { return !gotoManager().IsGotoing(); }, std::string("the end of ") + end.row);
    EXPECT_EQ(reached, end.refusal ? 0 : 1);
    if (end.screen) EXPECT_TRUE(sees(end.screen));
    if (end.building) {
      ASSERT_TRUE(BuildingBuilder::Instance()->GetSelectBuilding());
      EXPECT_EQ(BuildingBuilder::Instance()->GetSelectBuilding()->data->CodeName, end.building);
    }
    if (end.refusal) waitFor(end.refusal);
  }
};

TEST_F(GotoTest, EachGotoRowLeadsToItsDestinationFromEveryScene) {
  enterCity();
  const auto city = [] { return KvLib::GameSceneManager::Instance().Cur<PlayerScene>(); };
  const struct {
    const char* name;
    std::function<void()> go;
  } kStarts[] = {
      {"the city", [&] { gotoManager().Goto("Goto_TownHall"); }},
      {"the hall", [&] { city()->ChangeToInternal(); }},
      {"the arena",
          [&] {
            PlayerScene::ChangeToBattleScene(BattleModeType::Arena);
            waitFor("Panel_Arena/Text_Own");
          }},
      {"another player's city",
          [&] {
            CommonMessageHandle::Instance().RequestVisitPlayer(1'000'000'900, false, "");
            waitFor("Panel_PlayerMainView/Button_Home");
          }},
  };
  ASSERT_EQ(std::size(kGotoCases), ExcelData::GetGotoDic().size());
  for (const auto& place : kStarts) {
    SCOPED_TRACE(place.name);
    for (const GotoCase& end : kGotoCases) {
      if (!city() || end.row != kGotoCases->row) gotoManager().Goto("Goto_TownHall");
      waitUntil([] { return !gotoManager().IsGotoing(); }, "the return to the city");
      place.go();
      waitUntil([] { return !gotoManager().IsGotoing(); }, "the scene from which the Goto starts");
      expectGoto(end);
    }
  }
}

// The Goto waits for the building menu. In a long frame, the menu opens and the time for waiting ends together.
TEST_F(GotoTest, LongFrameEndsAGotoOnlyOnce) {
  enterCity();
  screens().Close("Panel_BuildMessage");
  int reached = 0;
  gotoManager().Goto("Goto_TownHall", [&] { ++reached; });
  EXPECT_TRUE(gotoManager().IsGotoing());
  frames(1, 16);
  screens().Show("Panel_BuildMessage");
  frames(1, 0.2);
  EXPECT_FALSE(gotoManager().IsGotoing());
  EXPECT_EQ(reached, 1);
}

TEST_F(GotoTest, LevelUpLeadsToTheHeroWithTheHighestLevel) {
  JsonObject heroes = tavern({"Her_yunque", "Her_tiechui", "Her_liehuo"});
  heroes["heros"].as_array()[1].as_object()["level"] = 31;
  enterCity(writeJson(JsonObject{{"level", 9}, {"exp", 5000}, {"gold", 20000}, {"instances", JsonArray{heroes}}}));
  gotoManager().Goto("Goto_Stronger_Level");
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
  gotoManager().OnGotoStatusChange += [&](bool isUnderWay) { told.push_back(isUnderWay); };

  gotoManager().Goto("Goto_Shop");
  gotoManager().Goto("Goto_TownHall");  // refused, because the first Goto hasn't ended
  EXPECT_TRUE(log.take("当前正在跳转中"));
  PlayerScene::Enter();  // reloads the city before the shop has opened, which interrupts the first Goto
  waitUntil([] { return !gotoManager().IsGotoing(); }, "the end of the interrupted Goto");
  expectGoto(kGotoCases[2]);

  gotoManager().Goto("Goto_HeroLevelUp");
  waitUntil([] { return screens().IsShow("Dialog_HeroDetailInfoUI"); }, "the first of the two screens");
  screens().Close("Dialog_HeroDetailInfoUI");
  EXPECT_FALSE(gotoManager().IsGotoing());

  gotoManager().Goto("Goto_Shop");
  GameHelper::LogoutAndReloadLoginScene();
  EXPECT_FALSE(gotoManager().IsGotoing());
  ASSERT_EQ(goOn(), kInTheGame);
  expectGoto(kGotoCases[0]);
  EXPECT_EQ(told, (std::vector<bool>{true, false, true, false, true, false, true, false, true, false}));
}

}  // namespace
}  // namespace Ostra
