#include "WorldTest.h"
#include "core/Hooks.h"
#include "state/CityHooks.h"
#include "state/CityPropertyValueData.h"
#include "state/DefInstance.h"
#include "state/EquipmentModel.h"
#include "state/GameRules.h"
#include "state/LocalGameData.h"
#include "state/PlayerActivityData.h"
#include "state/PlayerData.h"
#include "state/PlayerDataReset.h"
#include "state/PlayerEquipmentData.h"
#include "state/PlayerFragmentData.h"
#include "state/PlayerItemData.h"
#include "state/ReqsData.h"
#include "state/TimeCountHelper.h"
#include "state/UnlockFunctionHelper.h"
#include "tables/ContentTables.h"
#include "tables/LanguageManager.h"
#include "tables/reqTableItem.h"
#include "viewmodels/ActivityViewModel.h"
#include "viewmodels/Offer.h"
#include "world/Files.h"

namespace Ostra::GameData {

using testing::ElementsAre;

class PossessionsTest : public WorldTest {
protected:
  PossessionsTest() {
    loadTables();
    LanguageManager::SetLanguageType(LanguageType::CN);
    NewStatusData::Instance().Load(1);
  }
};

// A hero of this quality needs 80 fragments. Up to 40 of them may be universal ones.
TEST_F(PossessionsTest, UniversalFragmentsReplaceMissingOnes) {
  auto& fragments = PlayerAllFragmentData::Instance();
  const auto state = [&] { return PlayerHeroFragmentData::Instance().Get("Fra_Her_yunque")->FragmentState(); };
  fragments.AddNum("Fra_Her_yunque", 39);
  EXPECT_EQ(state(), FragmentModelState::NotCanCompose);
  fragments.AddNum("Fra_Her_yunque", 21);
  fragments.AddNum("Fra_Her_tongyong_5", 19);
  EXPECT_EQ(state(), FragmentModelState::CommonFragmentsNotEnough);
  fragments.AddNum("Fra_Her_tongyong_5", 1);
  EXPECT_EQ(state(), FragmentModelState::CanUseCommonFragments);
  fragments.AddNum("Fra_Her_yunque", 20);
  EXPECT_EQ(state(), FragmentModelState::FullFragments);

  fragments.RemoveNum("Fra_Her_yunque", 81);
  EXPECT_TRUE(log.take("当前:80,需要:81"));
  EXPECT_EQ(fragments.GetNum("Fra_Her_yunque"), 80);
  EXPECT_EQ(fragments.GetNum("no such thing"), 0);
}

TEST_F(PossessionsTest, DurationTextHasAtMostTwoUnitsAndOmitsZeros) {
  constexpr int32_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
  const std::pair<int32_t, const char*> cases[] = {{0, "0秒"}, {8 * kMinute + 40, "8分40秒"}, {kHour, "1小时"},
      {3 * kHour + 5 * kMinute + 59, "3小时5分"}, {kDay - 1, "23小时59分"}, {kDay + 59 * kMinute, "1天"},
      {5 * kDay + 8 * kHour, "5天8小时"}};
  for (const auto& [seconds, text] : cases) EXPECT_EQ(DisplayItems::duration(seconds), text);
}

TEST_F(PossessionsTest, EquipmentStatsIncreaseWithItsLevel) {
  const auto sword = EquipmentModel::FromTable("Equ_tiejian", 11, 0);
  EXPECT_EQ(sword->CalculationEquAttrNoSpecial("SecondAttack"), 38);  // 24 + 10 x 1.44 = 38.4
  EXPECT_EQ(sword->CalculationEquAttrNoSpecial("SecondAttack", 1), 24);
  EXPECT_THAT(sword->GetAdvanceSpecialList(), ElementsAre(0, 0, 2, 4));
}

TEST_F(PossessionsTest, BagKeepsItemsWithCountZero) {
  auto& bag = PlayerItemData::Instance();
  bag.Load({}, {});
  bag.AddNum("Ite_AP_1", 3);
  EXPECT_TRUE(NewStatusData::Instance().GetNewStatus(NewStatusType::BagItem, std::string("Ite_AP_1")));
  bag.RemoveNum("Ite_AP_1", 5);
  bag.Remove("Ite_AP_1");
  EXPECT_EQ(bag.GetNum("Ite_AP_1"), 0);
  EXPECT_TRUE(bag.ContainsKey("Ite_AP_1"));
  for (int i = 0; i < 2; ++i) bag.AddNum("Ite_AP_1", 2'000'000'000);
  EXPECT_EQ(bag.GetNum("Ite_AP_1"), 2'147'483'647);
}

TEST_F(PossessionsTest, NewBadgeDisappearsWithItsItem) {
  const NewStatusData& badges = NewStatusData::Instance();
  auto& fragments = PlayerHeroFragmentData::Instance();
  for (int player = 0; player < 2; ++player) {
    fragments.AddNum("Fra_Her_yunque", 2);
    EXPECT_EQ(badges.GetNewStatusNumByType(NewStatusType::HeroFragmentItem), 1);
    if (player == 0) fragments.Get("Fra_Her_yunque")->IsNewGet(false);
    if (player == 1) fragments.RemoveNum("Fra_Her_yunque", 2);
    EXPECT_EQ(badges.GetNewStatusNumByType(NewStatusType::HeroFragmentItem), 0);
    PlayerDataReset::ClearAll();  // the next player has no fragments
  }
}

TEST_F(PossessionsTest, DamagedBadgeFileIsReplacedOnlyForItsUser) {
  const auto fileOf = [folder = dataFolder()](int64_t user) {
    return folder / fmt::format("LocalData/{}/GetNewStatus/GetNewStatus.json", user);
  };
  NewStatusData& badges = NewStatusData::Instance();
  badges.AddNewStatus(NewStatusType::BagItem, std::string("Ite_first"));
  LocalData::LocalDataManager::Instance().SaveNow();
  const auto first = readFile(fileOf(1));
  replaceFile(fileOf(2), "{\"NewStatus");
  badges.Load(2);
  EXPECT_TRUE(log.take("GetNewStatus"));
  badges.AddNewStatus(NewStatusType::BagItem, std::string("Ite_second"));
  LocalData::LocalDataManager::Instance().SaveNow();
  EXPECT_EQ(readFile(fileOf(1)), first);
  EXPECT_THAT(readFile(fileOf(2)).value(), testing::HasSubstr("Ite_second"));
}

// The cost req_feat_1 is 1000 gold and 10 tokens of the kind Tok_6.
TEST_F(PossessionsTest, CostsAddUpAndAreComparedWithWhatThePlayerHas) {
  ReqsData cost("req_feat_1");
  cost.add("req_feat_1");
  cost.minus("req_build_TownHall2");  // subtracts 3700 gold
  EXPECT_EQ(cost.getResNumByType("Gold"), -1700);
  EXPECT_EQ(cost.getResNumByType("Tok_6"), 20);
  EXPECT_FALSE(cost.checkCostReqs());
  PlayerData::Instance().SetTok("Tok_6", 20);
  EXPECT_TRUE(cost.checkCostReqs());

  CostModel gold("Res", "Gold", 300);
  PlayerData::Instance().SetGold(100);
  EXPECT_EQ(gold.SpanNum(), 200);
  EXPECT_FALSE(Holdings::IsHaveCostReq("req_feat_1", 1));
  EXPECT_TRUE(Holdings::IsHaveCostReq("req_feat_1", 0));
}

TEST_F(PossessionsTest, IconTypeFollowsFromTheNamePrefix) {
  using QDNWDef::DefInstance;
  const std::pair<const char*, IconType> things[] = {
      {"Ite_AP_1", IconType::ItemIcon},
      {"Equ_tiejian", IconType::EquipmentIcon},
      {"Her_yunque", IconType::HeroIcon},
      {"Uni_daodun", IconType::SoldierIcon},
      {"Tit_1", IconType::TitleIcon},
      {"Tok_6", IconType::TokenIcon},
  };
  for (const auto& [name, kind] : things) {
    const auto shown = DefInstance::getDefObj(name);
    ASSERT_TRUE(shown) << name;
    EXPECT_EQ(shown->iconType, kind) << name;
    EXPECT_FALSE(shown->bottomIcon.empty()) << name;
  }
  EXPECT_EQ(DefInstance::getDefObj("Uni_daodun")->codename, "Uni_daodun1");
}

// The function Build_Ronglu requires a workshop of level 3 and player level 15.
TEST_F(PossessionsTest, FunctionsUnlockWithBuildingsAndLevels) {
  int32_t workshop = -1;
  cityHooks().levelByCodeName = [&](const std::string& name) { return name == "Work" ? workshop : -1; };
  const auto missing = [] { return UnlockFunctionHelper::GetUnlockNeedTexts("Build_Ronglu").size(); };
  PlayerData::Instance().SetLevel(15);
  EXPECT_EQ(missing(), 1u);
  workshop = 3;
  EXPECT_TRUE(UnlockFunctionHelper::IsUnlock("Build_Ronglu"));
  PlayerData::Instance().SetLevel(14);
  EXPECT_EQ(missing(), 1u);
  std::string hint;
  hooks().driftAlert = [&](const std::string& text) { hint = text; };
  EXPECT_FALSE(UnlockFunctionHelper::IsUnlock("Build_Ronglu", true));
  EXPECT_EQ(hint, "城主达到15级，工坊达到3级后开启。");
  EXPECT_TRUE(UnlockFunctionHelper::IsUnlock("no such function", true));
}

// If the storage for a reward is full, the reward would be lost. So the player is asked before taking the reward.
TEST_F(PossessionsTest, PlayerIsAskedBeforeResourcesAreLost) {
  std::string asked, told;
  hooks().confirm = [&](const Hooks::Confirm& question) {
    asked = question.content;
    question.onAnswer(true);
  };
  hooks().driftAlert = [&](const std::string& text) { told = text; };
  PlayerData& player = PlayerData::Instance();
  player.SetMaxFood(100);
  player.SetMaxGold(1000);
  player.SetGold(1000);

  int agreed = 0;
  const auto goOn = [&](bool isAgreed) { agreed += isAgreed; };
  GameUtility::CheckResIsFull("Elixir", goOn);
  GameUtility::CheckResIsFullByReq("", goOn);
  EXPECT_EQ(asked, "");
  GameUtility::CheckResIsFullByReq("req_feat_1", goOn);  // req_feat_1 gives gold, but the storage for gold is full
  EXPECT_NE(asked, "");
  EXPECT_EQ(agreed, 3);

  cityHooks().buildingLevel = [](const std::string&) { return 1; };
  cityHooks().heldNumber = [](ShowItemType) { return 9'999; };
  const std::vector<QDNWDef::DefReq> food = {{.codename = "Elixir", .num = 101}}, hero = {{.codename = "Her_yunque"}};
  EXPECT_TRUE(GameUtility::CheckStorageCapacity(food, false, {}));
  EXPECT_TRUE(GameUtility::CheckStorageCapacity(hero, true, {}));
  EXPECT_NE(told, "");
  EXPECT_FALSE(GameUtility::CheckStorageCapacity({{.codename = "Arm_1_1"}}, true, {}));

  told.clear();
  EXPECT_FALSE(GameUtility::CheckResNum({{.codename = "Gold", .num = 1000}}, true));
  EXPECT_TRUE(GameUtility::CheckResNum({{.codename = "Gold", .num = 1001}, {.codename = "Tok_6", .num = 1}}, true));
  EXPECT_NE(told.find("、"), std::string::npos) << told;
}

TEST_F(PossessionsTest, ActivityHasARedDotUntilItWasOpened) {
  const Json answer =
      parseJson(R"({"clientActivityDefs": [], "city": {"activitys": [{"id": 4, "codename": "Shop"}]}})", "");
  auto& hints = PlayerActivityRedHitData::Instance();
  hints.Load(1);
  bool hasNews = false;
  hints.RefreshState += [&](std::string, bool isNew) { hasNews = isNew; };
  PlayerActivityData::Instance().Init(answer);
  EXPECT_TRUE(hasNews);
  hints.SetLookValue("Shop", 1);
  PlayerActivityData::Instance().Init(answer);
  EXPECT_FALSE(hints.GetChangeDicValue("Shop"));
  hints.SetActivityTypeValue("Shop", 5);  // a new activity of this kind begins
  EXPECT_TRUE(hints.GetChangeDicValue("Shop"));
}

// The feature "newbie" is unlocked on 7 days, beginning with the day on which the player reached level 1, and only
// below level 20.
TEST_F(PossessionsTest, FeatureIsUnlockedForSomeDays) {
  session().setServerNow(1'700'000'000'000);
  CityPropertyValueData::Instance().SetLongValue("CityLevel1", 1'700'000'000'000);
  const auto runs = [](int level) {
    session().setLevel(level);
    return TimeCountHelper::IsUnlock("newbie");
  };
  EXPECT_FALSE(runs(0));
  EXPECT_TRUE(runs(19));
  EXPECT_FALSE(runs(20));
  World::current().clock.timeZone = "America/Los_Angeles";  // no effect: the service's days begin at midnight in UTC+8
  wallTime += std::chrono::hours(24 * 6 + 17);
  EXPECT_TRUE(runs(1));
  wallTime += std::chrono::hours(1);
  EXPECT_FALSE(runs(1));
}

TEST_F(PossessionsTest, GrowthFundIsAdvertisedUntilItIsBought) {
  session().setServerNow(1'700'000'000'000);
  session().setLevel(10);
  CityPropertyValueData::Instance().SetLongValue("CityLevel10", 1'700'000'000'000);
  const auto isAdvertised = [] {
    return std::ranges::count(ActivityViewModel::running(), "growth", &BaseACTData::CodeName) > 0;
  };
  EXPECT_TRUE(isAdvertised());
  const Json bought = parseJson(R"({"id": 4, "codename": "Growth", "beginTime": 0, "endTime": 0, "displayBeginTime": 0,
      "displayEndTime": 0, "value": 10, "rewards": []})",
      "");
  const Json definition = parseJson(R"({"activityId": 4, "codename": "Growth", "noticeInfo": "", "repairCount": 0,
      "repairCostType": "", "repairCostBaseNum": 0, "repairCostUpdateNum": 0, "contents": [], "days": {}})",
      "");
  PlayerActivityData::Instance().Running = {{ActivityProgress(bought), ClientActivityData(definition)}};
  EXPECT_FALSE(isAdvertised());
}

}  // namespace Ostra::GameData
