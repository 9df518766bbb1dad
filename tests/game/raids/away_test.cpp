#include "../PlayerTest.h"
#include "raids/PlunderScene.h"
#include "raids/RaidViewModel.h"
#include "replay/PlunderRecordScene.h"
#include "scenes/GameSceneManager.h"

namespace Ostra {
namespace {

class AbsentPlayerTest : public PlayerTest {
protected:
  AbsentPlayerTest() : PlayerTest({}, std::filesystem::canonical("/proc/self/exe").parent_path() / "fight") {}
};

// A bot raids the player while the player is absent. After the next login, the player can watch the replay.
TEST_F(AbsentPlayerTest, AbsentPlayerIsRaidedByABot) {
  enterCity();
  leave();
  pass(std::chrono::hours(60));
  ASSERT_EQ(goOn(), kInTheGame);
  const auto end = std::chrono::steady_clock::now() + kPatience;
  while (!sees("Dialog_MessageUI") && std::chrono::steady_clock::now() < end) pass(std::chrono::minutes(0));
  EXPECT_THAT(message(), testing::HasSubstr("您的城遇袭"));
  tap("复仇");  // opens the list of reports, which has a button for revenge
  const auto reports = RaidViewModel::reports();
  ASSERT_EQ(reports.size(), 1u);
  tapFirst("Panel_BattleReport/Box/List_Reports", "Button_Take");
  const auto replay = [] { return KvLib::GameSceneManager::Instance().Cur<PlunderRecordScene>(); };
  waitUntil([&] { return replay() && replay()->IsInBattle; }, "the replay");
  while (!battleState().isBattleOver) step();
  EXPECT_EQ(battleState().BattleStar, reports[0].stars);
  comeHome();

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

}  // namespace
}  // namespace Ostra
