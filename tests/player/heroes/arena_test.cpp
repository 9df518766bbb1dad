#include "HeroesTest.h"
#include "core/Session.h"
#include "heroes/MajiaGameData.h"
#include "heroes/PerformingData.h"

namespace Ostra {

using GameData::PerformingData, GameData::MajiaData::MajiaGameData;
using testing::ElementsAre;

class ArenaTest : public HeroesTest {
protected:
  PerformingData& drill = PerformingData::Instance();

  Json answer(int64_t seconds) {
    return parseJson(fmt::format(R"({{"endTime": {}, "type": 1, "battleRankVO": {{"value": 4, "rewardValue": 9,
        "top": [{{"userName": "Mei", "value": 1}}]}}, "heroType": ["1", 3], "oppArenaSimVO": null,
        "selfLineupVO": {{"lineupHeros": [{{"attackIndex": 2, "heroId": 8}}, {{"attackIndex": 1, "heroId": 9}}]}},
        "userReward": null}})",
                         session().serverNowMilliseconds() + seconds * 1000),
        "");
  }
};

TEST_F(ArenaTest, ArenaSeasonIsReadFromTheAnswerAndHasASingleCountdown) {
  std::vector<std::string> left;
  drill.OnTimer = [&](const std::string& text) { left.push_back(text); };
  drill.InitPerforming(answer(4000));
  drill.InitPerforming(answer(3));
  EXPECT_EQ(drill.RankList.at(0).userName, "Mei");
  EXPECT_EQ(lineups.GetLineupHeroList(BattleLineupType::Performing)->at(0).heroId, 9);
  EXPECT_TRUE(drill.IsLimitCareer(3));
  EXPECT_FALSE(drill.IsLimitCareer(2));
  frames(50, 0.1);
  ASSERT_FALSE(left.empty());
  EXPECT_EQ(left.back(), "00:00");
  EXPECT_LE(left.size(), 32u);
}

TEST_F(ArenaTest, ArenaRewardDependsOnTheRank) {
  loadTable("PVP_Limit_Battle", "ListID Rank1 RewardReq1 Rank2 RewardReq2 Rank3 RewardReq3\n1 1 A 3 B 10 C");
  loadTable("globals", "ListID NumberValue\nPVP_LIMIT_BATTLE_SHOW_LIMIT_NUM 50\nPVP_LIMIT_BATTLE_DAILY_FREE_TIMES 5");
  EXPECT_EQ(drill.GetCurRankReward(1), "");  // the type of the drill isn't known yet
  drill.Type = 1;
  std::string rewards;
  for (int32_t rank = 0; rank <= 12; ++rank) rewards += drill.GetCurRankReward(rank) + ".";
  EXPECT_EQ(rewards, ".A.B.B.C.C.C.C.C.C.C...");
  drill.BuyCount = 2;
  drill.AttackCount = 8;
  EXPECT_EQ(drill.RemainingCount(), -1);
  drill.Type = 7;
  EXPECT_EQ(drill.GetCurRankReward(1), "");
  EXPECT_TRUE(log.take("PVP_Limit_Battle表未找到ListID:7"));
}

using ReviewerEditionTest = HeroesTest;

TEST_F(ReviewerEditionTest, RewardOfACityIsTakenAfterItsDefeat) {
  MajiaGameData& cities = MajiaGameData::Instance();
  int told = 0;
  cities.OnAddPassCity = [&](const std::string&) { ++told; };
  cities.GetPassCityRewards("c1");
  cities.AddPassCity("c1");
  cities.AddPassCity("c1");
  EXPECT_EQ(told, 1);
  cities.GetPassCityRewards("c1");
  EXPECT_TRUE(cities.PassCityDic.at("c1"));
  EXPECT_EQ(told, 2);
}

}  // namespace Ostra
