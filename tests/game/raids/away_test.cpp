#include <thread>

#include "../PlayerTest.h"
#include "account/CommonMessageHandle.h"
#include "account/GameHelper.h"
#include "account/PlayerInfo.h"
#include "buildings/BuildingData.h"
#include "field/BattleScene.h"
#include "fighters/BattleUnits.h"
#include "raids/PlunderScene.h"
#include "raids/RaidViewModel.h"
#include "replay/PlunderRecordScene.h"
#include "scenes/GameSceneManager.h"
#include "tables/buildingsTableItem.h"

namespace Ostra {
namespace {

class AbsentPlayerTest : public PlayerTest {
protected:
  AbsentPlayerTest() : PlayerTest({}, std::filesystem::canonical("/proc/self/exe").parent_path() / "fight") {}

  // Logs out, and in again ten hours later. After the login, the service simulates a bot's raid during the absence.
  void beAbsent() {
    leave();
    pass(std::chrono::hours(10));
    ASSERT_EQ(goOn(), kInTheGame);
  }

  // The time at which the city was founded. Bots don't raid new cities.
  const int64_t founded = (wallTime - std::chrono::hours(72)).time_since_epoch() / std::chrono::milliseconds(1);
};

// A bot raids the player while the player is absent. After the next login, the player can watch the replay. Before
// leaving, the player has bought a better defence for the tower.
TEST_F(AbsentPlayerTest, AbsentPlayerIsRaidedByABot) {
  enterCity(writeJson(JsonObject{{"createTime", founded}, {"gem", 100},
      {"instances", JsonArray{{{"codename", "Tower"}, {"pos", {{"x", 15}, {"y", 14}}}}}}}));
  tapBuilding("Tower");
  tap("防御提升");
  tapFirst("Dialog_ChooseItem/Box/List_Items", "Button_Use");
  waitUntil([] { return PlayerInfo::Pd().Gem() == 70; }, "the price of the defence");
  beAbsent();
  const auto end = std::chrono::steady_clock::now() + kPatience;
  while (!sees("Dialog_MessageUI") && std::chrono::steady_clock::now() < end) pass(std::chrono::minutes(0));
  const auto reports = RaidViewModel::reports();
  ASSERT_EQ(reports.size(), 1u);
  EXPECT_THAT(message(), testing::AllOf(testing::HasSubstr("城池遇袭"), testing::HasSubstr(reports[0].name)));
  tap("复仇");  // opens the list of reports
  tapFirst("Panel_BattleReport/Box/List_Reports", "Button_Take");
  const auto replay = [] { return KvLib::GameSceneManager::Instance().Cur<PlunderRecordScene>(); };
  waitUntil([&] { return replay() && replay()->IsInBattle; }, "the replay");
  const auto& defenders = GameBattle::battleUnits().AllEnemys;
  const auto tower = std::ranges::find_if(
      defenders, [](const auto& each) { return each->BuildData && each->BuildData->CodeName == "Tower"; });
  ASSERT_NE(tower, defenders.end());
  EXPECT_FLOAT_EQ((*tower)->GetProperty_float("SecondAttack"), (*tower)->BuildData->staticBuild->SecondAttack * 1.2f);
  while (!battleState().isBattleOver) step();
  EXPECT_EQ(battleState().BattleStar, reports[0].stars);
  comeHome();

  // If the player is logged out before the service has sent the replay, it doesn't open any more.
  tap("Button_Reports");
  tapFirst("Panel_BattleReport/Box/List_Reports", "Button_Take");
  GameHelper::LogoutAndReloadLoginScene();
  waitFor("Panel_LoginWindow");
  ASSERT_EQ(goOn(), kInTheGame);
  EXPECT_EQ(KvLib::GameSceneManager::Instance().PreviousSceneType(), KvLib::GameSceneType::LoginScene);

  tap("Button_Reports");
  tap("复仇");
  tap("Dialog_MessageUI/Button_OK");  // the question whether the player gives up the shield after the raid
  const auto revenge = [] { return KvLib::GameSceneManager::Instance().Cur<PlunderScene>(); };
  waitUntil([&] { return revenge() && revenge()->IsInitOutHot; }, "the bot's city");
  GameBattle::BattleManager::Instance().StartBattle();
  waitUntil([&] { return revenge()->IsInBattle; }, "the fight");
  beatEverybody();
  comeHome();
  for (const RaidReport& report : RaidViewModel::reports())
    EXPECT_FALSE(report.canRevenge) << "revenge is possible only once";
}

// The service reports a raid with its next answer. Here, that is the answer to the search for an opponent.
TEST_F(AbsentPlayerTest, ReportOfARaidIsShownAfterThePlayersOwnRaid) {
  enterCity(writeJson(warrior({{"createTime", founded}})));
  beAbsent();
  const auto end = std::chrono::steady_clock::now() + kPatience;
  // After the simulated raid, the city has a shield. Until then, the client must not send anything.
  while (local().city("ann").at("buffs").as_array().empty() && std::chrono::steady_clock::now() < end)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  tap("Panel_PlayerMainView/Button_Attack");
  waitUntil([] { return battle() && battle()->IsLoad(); }, "the other city");
  CommonMessageHandle::Instance().SendOnC2S_Return_Home();
  waitUntil([this] { return isInTheGame(); }, "the return to the city");
  EXPECT_THAT(message(), testing::HasSubstr("城池遇袭"));
}

}  // namespace
}  // namespace Ostra
