#include "HeroesTest.h"
#include "core/Session.h"
#include "heroes/DraftModel.h"
#include "heroes/FeatServerMessage.h"
#include "heroes/RecruitModel.h"
#include "net/MessagesTest.h"
#include "state/BuffContainer.h"
#include "state/CityHooks.h"
#include "state/CityPropertyValueData.h"
#include "state/HintSystemManager.h"
#include "state/PlayerData.h"
#include "state/PlayerDataReset.h"
#include "state/UserBuffManager.h"
#include "state/VipData.h"
#include "tables/Feat_talentTableItem.h"

namespace Ostra {

using testing::ElementsAre;

class FeatsTest : public WithHeroes<MessagesTest> {
protected:
  FeatsTest() {
    loadTable("Feat_talent",
        "ListID Action Type Level Feat_level Column Unlock_talent_ID_1 Unlock_talent_level_1 Talent_cost Buff_ID Time\n"
        "r1 Roads 1 1 1 1  0 3 B_food -1\nr2 Roads 1 2 3 1  0 4 B_food -1\nr3 Roads 1 3 9 1  0 5 B_food -1\n"
        "w1 Walls 1 1 2 2 Roads 2 1  -1\nb1 Bridges 1 1 1 3 Nothing 1 1  -1\nl1 Truce 2 1 2 1  0 1 B_food 3600\n"
        "l2 Truce 2 2 2 1  0 1 B_feast 3600");
    loadTable("Buff", "ListID Action ModifyType ModifyValue\nB_food Food 2 0.1\nB_feast Food 2 0.2");
    loadTable("Feat_level", "ListID TalentNum LawDailyTimes\n3 10 2");
    player.SetFeatLevel(3);
  }

  GameData::PlayerData& player = GameData::PlayerData::Instance();
  // The first call reads the talents from the table Feat_talent.
  static FeatTalentData& feats() { return FeatTalentData::Instance(); }
};

TEST_F(FeatsTest, TalentsRequireOtherTalents) {
  FeatTalentModel &roads = *feats().Find("Roads"), &walls = *feats().Find("Walls");
  EXPECT_EQ(roads.GetCurTalent().ListID, "r1");
  EXPECT_EQ(roads.GetNextTalent()->ListID, "r1");
  EXPECT_TRUE(walls.IsLock());
  EXPECT_FALSE(feats().Find("Bridges")->IsLock());  // the talent that it requires doesn't exist
  std::vector<int32_t> levels;
  for (const FeatTalentLevelModel& group : feats().FeatLevelTalentList) levels.push_back(group.CurLevel);
  EXPECT_THAT(levels, ElementsAre(1, 2));

  feats().SetTalentLevelInfo("Roads", "2");
  EXPECT_EQ(roads.GetNextTalent()->ListID, "r3");
  EXPECT_FALSE(walls.IsLock());
  EXPECT_EQ(feats().GetTalentPoint(), 10 - 3 - 4);
  roads.CurLevel = 5;
  EXPECT_TRUE(roads.IsMaxLevel());
  EXPECT_EQ(roads.CurLevel, 3);
  EXPECT_EQ(roads.GetNextTalent(), nullptr);
  EXPECT_TRUE(roads.IsUnFeatLevel());

  feats().ResetTalent();
  EXPECT_EQ(feats().GetTalentPoint(), 10);
}

TEST_F(FeatsTest, TalentCanBeAddedIfItsCurrentLevelIsAllowed) {
  loadTable("Feat_talent",
      "ListID Action Type Level Feat_level Talent_cost Talent_cost_req\n"
      "r1 Roads 1 1 1 3 free\nr2 Roads 1 2 4 3 free");
  loadTable("req", "ListID ResTypeNum\nfree 0");
  EXPECT_TRUE(feats().CheckHasCanAddTalent());
  feats().SetTalentLevelInfo("Roads", "1");
  EXPECT_TRUE(feats().CheckHasCanAddTalent());  // although the next level needs a higher rank
  feats().SetTalentLevelInfo("Roads", "2");
  EXPECT_FALSE(feats().CheckHasCanAddTalent());
}

TEST_F(FeatsTest, RewardsIncludeThoseOfRank0) {
  loadTable("Feat_level", "ListID RewardSelectTitleTextID Reward_Select_1\n0 title gift\n1 title gift");
  player.InitSelectHeroListData();
  EXPECT_EQ(player.SelectDataList().size(), 2u);
}

TEST_F(FeatsTest, LearntTalentTakesEffectAtOnce) {
  session().setLogin(true);
  UserBuff::UserBuffManager::Instance().Init();
  const auto food = [] { return UserBuff::UserBuffManager::Instance().GetBuffItem("Food").AddRate; };
  EXPECT_EQ(food(), 0);
  FeatServerMessage::Instance().SendOnC2S_Feat_SetTalent(*feats().Find("Roads"));
  EXPECT_EQ(feats().Find("Roads")->CurLevel, 1);
  EXPECT_FLOAT_EQ(food(), 0.1f);
  EXPECT_EQ(sent("C2S_USEREXINFO_TALENT_LIGNTEN").at("param1"), "1");
}

TEST_F(FeatsTest, LawTakesEffectForItsDuration) {
  cityHooks().isFeatLawReady = [] { return true; };
  FeatTalentModel& truce = *feats().Find("Truce");
  truce.CurLevel = 1;
  FeatServerMessage::Instance().SendOnC2S_Feat_Law_Use(truce);
  const auto buff = GameData::ServerBuffData::Instance().GetBuffByAction("Food");
  ASSERT_TRUE(buff);
  EXPECT_EQ(buff->endTime - buff->startTime, 3'600'000);
  EXPECT_EQ(player.LawCount, 1);
  EXPECT_TRUE(HintSystemManager::Instance().Feat_Law_Hint);
  EXPECT_EQ(feats().FeatLawRunName, "Truce");
  const JsonObject request = sent("C2S_USEREXINFO_LAW_USE");
  EXPECT_EQ(request.at("param0"), "l1");
  EXPECT_EQ(request.at("time"), buff->startTime);

  truce.CurLevel = 2;
  FeatServerMessage::Instance().SendOnC2S_Feat_Law_Use(truce);  // replaces the buff of level 1, which is still active
  EXPECT_EQ(GameData::ServerBuffData::Instance().GetBuffsByAction("Food").size(), 1u);
  EXPECT_FALSE(HintSystemManager::Instance().Feat_Law_Hint);  // the player can't use another law today
  GameData::ServerBuffData::Instance().RemoveBuff(GameData::ServerBuffData::Instance().GetBuffByAction("Food"));
  EXPECT_EQ(feats().FeatLawRunName, "");
  PlayerDataReset::BeginDay();
  EXPECT_EQ(player.GetLawNum(), 2);
}

TEST_F(FeatsTest, FreeRecruitAndDraftReportTheSecondsLeft) {
  loadTable("globals", "ListID NumberValue\nHERO_MIDTIME 3600\nTRAIN_HERO_SMALL_NUM 20\nTRAIN_HERO_SMALL_COUNT_ADD 10");
  const WallTime now = session().serverNow();
  const auto secondsAfter = [&](double seconds) {
    *RecruitModel::LastHeroNormalFreeTimeStamp =
        now - std::chrono::duration_cast<WallTime::duration>(std::chrono::duration<double>(seconds));
    return RecruitModel::GetLastHeroNormalFreeTimeSeconds();
  };
  EXPECT_EQ(secondsAfter(3599.7), 1);
  EXPECT_EQ(secondsAfter(3600.4), 0);
  *RecruitModel::DayRecruitPreferenceCount = 2;
  EXPECT_EQ(RecruitModel::GetDayPreferenceRecruitCost(), 40);

  loadTable("Unit_draft", "ListID DraftLevel CostReq\nDraft_1 3 free");
  loadTable("req", "ListID ResTypeNum\nfree 0");
  *DraftModel::DraftLevel = 2;
  DraftModel::SetDraftType("0", now + std::chrono::seconds(9));
  EXPECT_EQ(DraftModel::GetLastDraftSeconds(now), -1);
  DraftModel::SetDraftType("Draft_1", now + std::chrono::milliseconds(9600));
  EXPECT_EQ(DraftModel::GetLastDraftSeconds(now), 9);
  // If less than a second is left, the first call returns 0 and clears the draft.
  EXPECT_EQ(DraftModel::GetLastDraftSeconds(now + std::chrono::seconds(9)), 0);
  EXPECT_EQ(DraftModel::GetLastDraftSeconds(now), -1);
}

}  // namespace Ostra
