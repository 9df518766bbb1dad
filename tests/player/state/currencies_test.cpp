#include "WorldTest.h"
#include "state/PlayerData.h"
#include "state/PlayerItemData.h"
#include "state/RecoverManager.h"
#include "state/VipData.h"
#include "tables/ContentTables.h"

namespace Ostra::GameData {

class CurrenciesTest : public WorldTest {
protected:
  CurrenciesTest() {
    loadTables();
    World::current().clock.setFixedDelta(0.1f);
    player.SetLevel(1);
  }
  PlayerData& player = PlayerData::Instance();
};

TEST_F(CurrenciesTest, GainMayOverfillTheStorageAndCostsStopAtZero) {
  player.SetGold(900);
  player.SetMaxGold(1000);
  int told = 0;
  player.OnGoldChange += [&] { ++told; };
  const std::pair<int32_t, int32_t> steps[] = {
      {500, 1400},  // 900 + 500; a gain may exceed the capacity of 1000
      {1, 1400},    // the storage is full, so the player gains nothing
      {-2000, 0},
      {2'147'483'647, 2'147'483'647},
  };
  for (const auto& [change, held] : steps) {
    player.AddGold(change);
    EXPECT_EQ(player.GetTok("Gold"), held);
  }
  EXPECT_EQ(told, 4);

  player.SetGem(2'000'000'000);
  player.AddGem(2'000'000'000);
  EXPECT_EQ(player.Gem(), 2'147'483'647) << "the amount is clamped and doesn't overflow";

  player.AddTok("Tok_10", 5);
  player.AddTok("Tok_99", 5);
  player.AddTok("Tok_10", -7);
  EXPECT_EQ(player.GetTok("Tok_10"), 0);
  EXPECT_EQ(player.GetTok("gold"), 0);
}

TEST_F(CurrenciesTest, PrivilegeAppliesAfterItsPurchase) {
  loadTable("Tequan", "ListID\tNum\nBattleSpeedUp\t2.9\n");
  EXPECT_EQ(PrivilegeManager::GetValue("BattleSpeedUp"), 0);
  player.SetPrivilege(1);
  EXPECT_EQ(PrivilegeManager::GetValue("BattleSpeedUp"), 2);
  EXPECT_EQ(PrivilegeManager::GetValue("APMax"), 0);
}

TEST_F(CurrenciesTest, ExperienceCanIncreaseTheLevelSeveralTimesUpToTheMaximum) {
  int rises = 0;
  player.OnLevelup += [&] { ++rises; };
  player.AddExp(40 + 130 + 260 + 5);  // enough for three levels and 5 points
  EXPECT_EQ(player.level(), 4);
  EXPECT_EQ(player.LevelUpNum, 3);
  EXPECT_EQ(player.BeginLevel, 1);
  EXPECT_EQ(player.GetExp(), 5);
  EXPECT_EQ(player.GetMaxExp(), 420);
  EXPECT_EQ(rises, 1);
  player.AddExp(-1);
  EXPECT_EQ(player.GetExp(), 5);
  player.AddExp(2'000'000'000);
  EXPECT_EQ(player.level(), 60);
  EXPECT_FALSE((player.AddExp(1), player.IsLevelUp()));
  session().setLevel(0);  // the level is 0 after a logout
  EXPECT_EQ(player.GetMaxExp(), 0);
}

TEST_F(CurrenciesTest, SpendingActionPointsGivesExperience) {
  player.SetPoints("Pnt_AP", {5, 60, {}});
  player.AddAp(-7);
  EXPECT_TRUE(log.take("Ap值减成负了"));
  EXPECT_EQ(player.ap(), 0);
  EXPECT_EQ(player.exp(), 5);
}

TEST_F(CurrenciesTest, VipExperienceIncreasesTheVipLevelUpToTheMaximum) {
  const std::pair<int32_t, int32_t> steps[] = {{59, 0}, {1, 1}, {240, 2}, {11'700, 10}, {100'000, 10}};
  for (const auto& [paid, level] : steps) {
    player.AddVipExp(paid);
    EXPECT_EQ(player.Vip_Level(), level);
  }
}

// An action point is restored every 6 minutes, here up to 60 points.
TEST_F(CurrenciesTest, ActionPointsRecoverUntilTheyAreFull) {
  auto& recovery = PlayerApRecoverManager::Instance();
  std::pair<int32_t, int32_t> left;
  recovery.OnRefershLeftTime += [&](int32_t next, int32_t all) { left = {next, all}; };
  const auto pass = [&](int seconds) {
    wallTime += std::chrono::seconds(seconds);
    frames(11);
  };

  // As after a login: the last point was restored 100 seconds ago.
  player.SetPoints("Pnt_AP", {57, 60, wallTime - std::chrono::seconds(100)});
  recovery.CheckRecoverState(true);
  pass(10);
  EXPECT_EQ(left, std::pair(250, 250 + 2 * 360));
  pass(250);
  EXPECT_EQ(player.ap(), 58);
  pass(360);
  pass(360);
  EXPECT_EQ(player.ap(), 60);
  EXPECT_FALSE(recovery.IsRunning());
  pass(1000);
  player.AddAp(20);  // the player has bought 20 points
  pass(1000);
  EXPECT_EQ(player.ap(), 80) << "points above the capacity are kept";

  player.SetPoints("Pnt_AP", {5, 60, wallTime});
  recovery.CheckRecoverState(true);
  pass(3600);
  EXPECT_EQ(player.ap(), 15) << "also refills the points for the hour in which the device slept";
  player.AddAp(65);

  player.AddAp(-21);  // the countdown starts here
  pass(300);
  EXPECT_EQ(left, std::pair(60, 60));

  wallTime += std::chrono::hours(10);
  player.AddAp(-4);  // before the countdown notices that the device has slept
  pass(10);
  EXPECT_EQ(player.ap(), 56) << "the sleep doesn't refill points that were spent afterwards";
}

TEST_F(CurrenciesTest, HigherLevelsAndRanksIncreaseThePointCapacity) {
  const auto room = [&] { return std::array{player.max_ap(), player.max_ep(), player.max_fp()}; };
  player.SetFeatLevel(1);
  player.AddExp(40 + 130 + 260 + 420);
  ASSERT_EQ(player.level(), 5);
  EXPECT_EQ(room(), (std::array{67, 22, 11}));
  player.AddFeatLevel(1);
  EXPECT_EQ(room(), (std::array{69, 23, 12}));
}

}  // namespace Ostra::GameData
