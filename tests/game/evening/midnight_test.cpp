#include "../PlayerTest.h"
#include "account/PlayerInfo.h"
#include "field/BattleScene.h"
#include "heroes/PerformingData.h"
#include "modes/StageViewModel.h"
#include "modes/arena/ArenaViewModel.h"
#include "rules/Days.h"
#include "service/requests/Activities.h"
#include "state/PlayerItemData.h"
#include "tasks/RandomTaskData.h"

namespace Ostra {
namespace {

using std::chrono::minutes;

// If a day or a week ends while a screen is open, the screen must use the values of the new day or week.
class MidnightTest : public PlayerTest {
protected:
  void enter(const JsonObject& more) {
    JsonObject player{{"gold", 9000}, {"food", 9000}, {"gem", 200}, {"level", 9}, {"exp", 5000}};
    for (const auto& [key, value] : more) player[key] = value;
    enterCity(writeJson(warrior(player)));
  }
  void sleepUntil(WallTime time) {
    pass(std::chrono::ceil<minutes>(time - wallTime) + minutes(1));
    frames(30, 0.1);
    step(10);
    pass(minutes(0));
    step(10);
  }
  void sleepUntilMonday() { sleepUntil(rules::beginningOfWeek(rules::weekOf(wallTime) + 1)); }
  void expectNoErrorDialog() {
    pass(minutes(0));
    step(30);
    EXPECT_FALSE(sees("Dialog_MessageUI")) << message();
  }
};

TEST_F(MidnightTest, ShopSellsTheShownGoodsAfterMidnight) {
  constexpr const char* kGoods = "Panel_SpecialShop/Box/List_Offers";
  enterCity(R"({"level": 9, "exp": 5000, "gem": 5000, "gold": 9000, "food": 9000,
      "instances": [{"codename": "Market", "pos": {"x": 11, "y": 12}}]})");
  tapBuilding("Market");
  tap("神秘商店");
  waitFor(std::string(kGoods) + "/Button_Take");
  sleepUntilMonday();
  tapFirst(kGoods, "Button_Take");
  waitFor("Panel_GetItem");
}

TEST_F(MidnightTest, EventOfTheWeekIsReplacedOnMonday) {
  const int64_t week = rules::weekOf(wallTime);
  const auto ms = [](WallTime time) { return time.time_since_epoch() / std::chrono::milliseconds(1); };
  const int64_t from = ms(rules::beginningOfWeek(week)), to = ms(rules::beginningOfWeek(week + 1));
  enter({{"activitys",
      JsonArray{{{"id", 1}, {"codename", WeekEvent::ofWeek(week)}, {"beginTime", from}, {"endTime", to},
          {"displayBeginTime", from}, {"displayEndTime", to}, {"value", 100000}, {"rewards", JsonArray()}}}}});
  tap("Panel_PlayerMainView/Button_Activity");
  waitFor("Panel_PlayerActivity/Button_OK");
  sleepUntilMonday();
  tap("Panel_PlayerActivity/Button_OK");
  expectNoErrorDialog();
}

// The player has opened the first chest of the bounties, but not the second, and hasn't collected the prize of the
// military affairs.
TEST_F(MidnightTest, PrizesOfTheWeekArePaidOutOnMonday) {
  const int64_t day = rules::dayOf(wallTime), week = rules::weekOf(wallTime);
  const auto ms = [](WallTime time) { return time.time_since_epoch() / std::chrono::milliseconds(1); };
  enter({{"secrets", {{"day", day - 1}, {"week", week}}},
      {"randomTaskVO",
          {{"randomTaskActiveNum", 60}, {"randomFinishNum", 0}, {"renewals", 0}, {"randomTasks", JsonArray()},
              {"randomActives", {{{"id", "TaskReward_1"}, {"state", 2}}, {{"id", "TaskReward_2"}, {"state", 1}}}}}},
      {"affairVO",
          {{{"codeName", "QuestEvent_1"}, {"passStage", {"Quest_1_1"}}, {"rewarded", JsonArray()},
              {"startTime", ms(rules::beginningOfWeek(week))}, {"endTime", ms(rules::beginningOfWeek(week + 1))}}}}});
  const auto num = [](const char* item) { return GameData::PlayerItemData::Instance().GetNum(item); };
  const int32_t gems = PlayerInfo::Pd().Gem(), chests = num("Ite_baoxiang_2"), books = num("Ite_miji");
  EXPECT_TRUE(RandomTaskData::Instance().HasReward());
  EXPECT_TRUE(StageViewModel::hasPrizes());
  sleepUntilMonday();
  waitUntil([&] { return PlayerInfo::Pd().Gem() > gems; }, "the prizes");
  EXPECT_EQ(PlayerInfo::Pd().Gem(), gems + 20 + 10);
  EXPECT_EQ(num("Ite_baoxiang_2"), chests + 1);
  EXPECT_EQ(num("Ite_miji"), books + 1);
  EXPECT_FALSE(RandomTaskData::Instance().HasReward());
  EXPECT_FALSE(StageViewModel::hasPrizes());

  const Json kept = playerData();
  leave();
  ASSERT_EQ(goOn(), kInTheGame);
  EXPECT_EQ(differences(playerData(), kept), "");
}

TEST_F(MidnightTest, DrillExcludesAnotherHeroClassOnMonday) {
  enter({});
  tap("Panel_PlayerMainView/Button_Map");
  tap("Panel_WorldMap/Button_Drill");
  tap("Panel_Performing/Button_LineUp");
  waitFor("Panel_Performing/Button_Take");
  const std::string before = ArenaViewModel::Instance().rules(BattleModeType::Preforming);
  sleepUntil(rules::beginningOfWeek(rules::weekOf(wallTime) + 1) - std::chrono::hours(2));
  EXPECT_NE(ArenaViewModel::Instance().rules(BattleModeType::Preforming), before);
  tap("Panel_Performing/Button_Take");
  expectNoErrorDialog();
}

// The screen of the drill is still open while the scene of the battle is loading.
TEST_F(MidnightTest, DrillBattleGoesOnIfTheSeasonEndsWhileItLoads) {
  enter({});
  tap("Panel_PlayerMainView/Button_Map");
  tap("Panel_WorldMap/Button_Drill");
  sleepUntil(rules::beginningOfWeek(rules::weekOf(wallTime) + 1) - std::chrono::hours(2) - minutes(10));
  tap("Panel_Performing/Button_LineUp");
  const auto asked = [this] { return local().count("C2S_ArenaRank_Get_Info"); };
  const auto before = asked();
  tap("Panel_Performing/Button_Take");
  waitUntil([] { return GameData::PerformingData::Instance().AttackCount == 1; }, "the service's answer");
  wallTime += minutes(20);
  waitUntil([] { return battle() && battle()->IsInBattle; }, "the fight");
  EXPECT_EQ(asked(), before);
  win();
  comeHome();
}

TEST_F(MidnightTest, RedDotMarksTheDailyGiftOfTheNextDay) {
  enterCity(R"({"level": 9, "exp": 5000})");
  const auto hasDot = [] {
    const Ref<Object> dot = findObject("Button_Activity")->child("RedHintView/PointHintObj");
    return dot && dot->activeInTree();
  };
  tap("Panel_PlayerMainView/Button_Activity");
  tap("Panel_PlayerActivity/Button_OK");
  close("Panel_GetItem");
  close("Panel_PlayerActivity");
  waitUntil([&] { return !hasDot(); }, "the dot to disappear");
  sleepUntilMonday();
  waitUntil(hasDot, "the dot");
}

TEST_F(MidnightTest, ArenaAttemptsAreReset) {
  enterCity(writeJson(warrior({{"level", 9}, {"exp", 5000}})));
  ArenaViewModel& arena = ArenaViewModel::Instance();
  const int32_t place = arena.place(BattleModeType::Arena);
  arena.read({{"arena", {{"rank", place}, {"times", arena.triesLeft(BattleModeType::Arena)}}}});
  tap("Panel_PlayerMainView/Button_Map");
  tap("Button_Arena");
  const auto reads = [this](const char* tries) {
    return [this, tries] { return sees("Panel_Arena/Text_Tries") && read("Panel_Arena/Text_Tries") == tries; };
  };
  waitUntil(reads("今日还可挑战0次"), "no attempts to be left");
  sleepUntilMonday();
  waitUntil(reads("今日还可挑战5次"), "the attempts of a new day");
}

TEST_F(MidnightTest, DraftLimitIsReset) {
  constexpr const char* kEnough = "今天已招满";
  enterCity(R"({"gold": 9000, "food": 9000, "item": {"goods": [{"type": "Ite_unitdraft_1", "num": 2}]},
      "instances": [{"codename": "Draft", "pos": {"x": 15, "y": 14}}]})");
  PlayerInfo::Instance().AddRecruitUnitNum("1", 5);
  tapBuilding("Draft");
  tap("征兵");
  waitFor(kEnough);
  sleepUntilMonday();
  waitUntil([&] { return !sees(kEnough); }, "the drafts of a new day");
  take("初级征兵");
}

}  // namespace
}  // namespace Ostra
