#include "ranks/Duels.h"
#include "../BattleTest.h"
#include "Finger.h"
#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "field/BattleScene.h"
#include "heroes/LineupHelper.h"
#include "ranks/RankLists.h"

namespace Ostra {
namespace {

// Attacks on the cities of other players, which the player finds in the rank lists.
class DuelsTest : public BattleTest {
protected:
  void SetUp() override {
    enterCity(R"({"level": 3, "exp": 300, "item": {"goods": [{"type": "Ite_sneak_1", "num": 1}]}, "userArmour": {
        "places": {"1": {"level": 1, "stars": 0, "piece": 5}, "2": {"level": 1, "stars": 0, "piece": 0},
            "3": {"level": 1, "stars": 0, "piece": 0}, "4": {"level": 1, "stars": 0, "piece": 0}},
        "pieces": [{"instanceId": 5, "codeName": "Arm_tou_4"}]}})");
    tap("Panel_PlayerMainView/Button_Ranks");
    waitFor("Panel_Rank/Button_Take");
  }
  void win() {
    PlayerTest::win();
    tap("Panel_BattleResultUI/Button_OK");
  }
};

TEST_F(DuelsTest, RankingShowsTheBattleStatisticsOfEachPlayer) {
  tapFirst("Panel_Rank/Box/List_Players", "Row/Button_Record");
  EXPECT_NE(read("Dialog_PlayerMilitaryExploits/Text_Value"), "0");
}

TEST_F(DuelsTest, PortraitInAVisitedCityShowsTheStatisticsOfItsPlayer) {
  const std::string first = RankLists::Instance().of(RankKind::Plunder).players.front().UserName;
  tapFirst("Panel_Rank/Box/List_Players", "Row/Button_Take");
  waitUntil([&] { return sees(kLord) && read(kLord) == first; }, "the city of the best player");
  tap("Panel_PlayerMainView/Button_Player");
  EXPECT_NE(read("Dialog_PlayerMilitaryExploits/Text_Value"), "0");
}

TEST_F(DuelsTest, OpponentInTheDuelListCanBeChallenged) {
  const int32_t tries = Duels::triesLeft();
  tap("Panel_Rank/Button_Duel");
  tapFirst("Panel_Duel/Box/List_Players", "Row/Button_Take");
  win();
  waitFor("Panel_Duel/Button_Take");  // the button for the next duel
  EXPECT_EQ(Duels::triesLeft(), tries - 1);
}

// After an upgrade of the town hall, some of the listed opponents may be too weak.
TEST_F(DuelsTest, OpponentsAreListedAgainAfterAnUpgradeOfTheTownHall) {
  tap("Panel_Rank/Button_Duel");
  waitFor("Panel_Duel/Button_Take");
  const auto listed = [] { return RankLists::Instance().of(RankKind::Rival).hall; };
  const int32_t before = listed();
  ++PlayerInfo::Instance().MapRawData()->GetBuildingDataByBuildCodeName("TownHall")->level;
  tapFirst("Panel_Duel/Box/List_Players", "Row/Button_Take");
  waitUntil([&] { return listed() == before + 1; }, "a new list");
  EXPECT_FALSE(battle());
}

TEST_F(DuelsTest, SurpriseAttackWorksInADuel) {
  tap("Panel_Rank/Button_Duel");
  tapFirst("Panel_Duel/Box/List_Players", "Row/Button_Take");
  waitUntil([] { return battle() && battle()->IsInitOutHot; }, "the rival's city");
  EXPECT_EQ(read("Text_Prize"), "☆☆☆");  // the player has no stars here yet
  tap("Button_Sneak");
  tapFirst("Dialog_SneakItemChoose/Box/List_Offers", "Button_Take");
  tap("Panel_SneakView/Button_OK");
  waitUntil([] { return battle()->IsInBattle; }, "the fight");
  beatEverybody();
  tap("Panel_BattleResultUI/Button_OK");
  waitFor("Panel_Duel/Button_Take");
}

TEST_F(DuelsTest, VisitedCityCanBeAttacked) {
  const std::string first = RankLists::Instance().of(RankKind::Plunder).players.front().UserName;
  const auto visit = [&] {
    tapFirst("Panel_Rank/Box/List_Players", "Row/Button_Take");
    waitUntil([&] { return sees(kLord) && read(kLord) == first; }, "the city of the best player");
  };
  const auto combatPower = [] { return LineupHelper::GetLineupBattleValue(BattleLineupType::Attack); };
  const int32_t before = combatPower();
  visit();
  tap("Panel_PlayerMainView/Button_Home");
  waitFor("Panel_Rank/Button_Take");  // the screen from which the player started
  EXPECT_EQ(combatPower(), before);
  visit();
  tap("Panel_PlayerMainView/Button_Duel");
  win();
  waitFor("Panel_Rank/Button_Take");
  EXPECT_EQ(read(kLord), kInTheGame);
}

// The upgrade of the player's own town hall ends during the visit.
TEST_F(DuelsTest, AttackOnACityThatHasBecomeTooWeakLeadsHome) {
  tap("Panel_Rank/Button_Duel");
  waitFor("Panel_Duel/Button_Take");
  const auto& rival = RankLists::Instance().of(RankKind::Rival).players.front();
  Duels::visit(rival.UserID, "Panel_Rank");
  waitUntil([&] { return sees(kLord) && read(kLord) == rival.UserName; }, "the rival's city");
  local().player("ann", R"({"instances": [{"instanceId": 10000, "level": 10}]})");
  tap("Panel_PlayerMainView/Button_Duel");
  tap("Dialog_MessageUI/Button_OK");
  waitFor("Panel_Rank/Button_Take");
}

// A script can send the player to a city for a mission. The battle shows the mission's name, and the map opens
// afterwards.
TEST_F(DuelsTest, DuelForAMissionReturnsToTheMap) {
  const auto& best = RankLists::Instance().of(RankKind::Plunder).players.front();
  Duels::visitFor("Exp_Mission_1", best.UserID);
  waitUntil([&] { return sees(kLord) && read(kLord) == best.UserName; }, "the player's city");
  tap("Panel_PlayerMainView/Button_Duel");
  waitUntil([] { return battle() && battle()->IsInitOutHot; }, "the battlefield");
  EXPECT_EQ(read("Text_Prize"), "第一章·桃花山");
  win();
  waitFor("Panel_WorldMap/Button_Take");
}

}  // namespace
}  // namespace Ostra
