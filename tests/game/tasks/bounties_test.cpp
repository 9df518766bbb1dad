#include "../PlayerTest.h"
#include "Finger.h"
#include "account/PlayerInfo.h"
#include "heroes/PlayerHeroData.h"
#include "net/SendJsonDataToServerHelper.h"
#include "rules/Days.h"
#include "tasks/HandleMessageRandomTask.h"
#include "tasks/RandomTaskData.h"
#include "viewmodels/HeroViewModel.h"

namespace Ostra {
namespace {

using std::chrono::hours;

class BountiesTest : public PlayerTest {
protected:
  struct BoardTask {
    int32_t id, state = RandomTaskVO::STATE_DOINT;
  };
  // Enters a city with these tasks on its board. The player has just accepted the tasks that are in progress.
  void enterCity(std::string_view city, const std::vector<BoardTask>& tasks, int32_t points = 0) {
    const int64_t now = wallTime.time_since_epoch() / std::chrono::milliseconds(1);
    JsonArray board;
    for (const BoardTask& task : tasks)
      board.push_back(
          {{"tempId", std::to_string(task.id)}, {"num", 0}, {"state", task.state}, {"startTime", now}, {"action", ""}});
    JsonObject all = parseJson(city, "a city").as_object();
    all["randomTaskVO"] = {{"randomTaskActiveNum", points}, {"randomFinishNum", 0}, {"randomTasks", board},
        {"randomActives", JsonArray()}};
    // The same random numbers in each run, and points of the current week.
    all["secrets"] = {{"seed", 1}, {"isForeseen", true}, {"week", rules::weekOf(wallTime)}};
    PlayerTest::enterCity(writeJson(all));
  }

  static RandomTaskData& data() { return RandomTaskData::Instance(); }
  static std::shared_ptr<RandomTaskVO> task(const std::string& id) {
    const auto found = std::ranges::find(data().taskVOList, id, &RandomTaskVO::tempId);
    return found == data().taskVOList.end() ? nullptr : *found;
  }
  static std::string board() {
    std::string all = fmt::format("{} points, {} turned in", data().RandomTaskActiveNum(), data().randomFinishNum);
    for (const auto& each : data().taskVOList)
      all += fmt::format("; {}: {} in {}", each->tempId, each->num, each->State());
    for (const auto& chest : data().taskActiveVOList) all += fmt::format("; {} in {}", chest.ListID, chest.state);
    return all;
  }
  void expectSameBoardAfterLogin() {
    const std::string before = board();
    leave();
    ASSERT_EQ(goOn(), kInTheGame);
    EXPECT_EQ(board(), before);
  }
  void open() { tap("Panel_PlayerMainView/Button_Tasks"); }
  static bool hasDot() {
    const Ref<Object> dot = findObject("Button_Tasks")->child("RedHintView/PointHintObj");
    return dot && dot->activeInTree();
  }

  static constexpr const char* kList = "Panel_RandomTask/Box/List_Tasks";
};

TEST_F(BountiesTest, FinishedTaskGivesRewardAndPointsForAChest) {
  constexpr int32_t kRecruit = 6, kGold = 11;
  enterCity(R"({"gold": 9000, "instances": [{"instanceId": 10000, "level": 2}]})",
      {{kRecruit, RandomTaskVO::STATE_NONE}, {kGold, RandomTaskVO::STATE_NONE}, {3}, {7}, {1}}, 10);
  open();
  tapFirst(kList, "Button_Take");
  EXPECT_TRUE(task("6")->CheckTaskStatus(RandomTaskVO::STATE_DOINT));
  close("Panel_RandomTask");
  EXPECT_FALSE(hasDot());
  recruit();
  EXPECT_TRUE(task("6")->CheckTaskStatus(RandomTaskVO::STATE_FINISH));
  waitUntil(hasDot, "a dot for the reward");

  open();
  tapFirst(kList, "Button_Take");
  close("Panel_GetItem");
  EXPECT_FALSE(task("6"));
  tap("Chest_1/Button_Open");
  const int32_t gems = PlayerInfo::Pd().Gem();
  waitFor("Dialog_BoxAward/Button_CanGet");
  tap("Dialog_BoxAward/Button_CanGet");
  waitUntil([&] { return PlayerInfo::Pd().Gem() == gems + 10; }, "the gems of the chest");
  close("Panel_GetItem");
  tap("Chest_1/Button_Open");  // the chest is already empty
  step(10);
  EXPECT_FALSE(sees("Dialog_BoxAward"));
  EXPECT_FALSE(hasDot());

  tap("换一批");
  waitUntil([] { return data().renewals == 1; }, "the new board");
  waitFor("Panel_RandomTask/Cost_Renew");  // the next renewal isn't free
  close("Panel_RandomTask");
  expectSameBoardAfterLogin();
}

TEST_F(BountiesTest, NoDotIsShownAfterTheLastRewardOfTheDay) {
  enterCity(R"({"instances": [{"instanceId": 10000, "level": 2}]})",
      {{8, RandomTaskVO::STATE_FINISH}, {9, RandomTaskVO::STATE_FINISH}});
  data().randomFinishNum = RandomTaskData::MostForToday() - 1;
  EXPECT_TRUE(hasDot());
  open();
  tapFirst(kList, "Button_Take");
  close("Panel_GetItem");
  EXPECT_TRUE(data().CheckTaskDailyFinishNum());
  EXPECT_FALSE(hasDot());
}

// Another quick tap must not pay for tasks that replace the new ones.
TEST_F(BountiesTest, QuickTapsRenewTheBoardOnlyOnce) {
  constexpr const char* kRenew = "Panel_RandomTask/Box/Group_Week/Button_OK";
  enterCity(R"({"gem": 100, "instances": [{"instanceId": 10000, "level": 2}]})", {{6, RandomTaskVO::STATE_NONE}});
  open();
  tap("换一批");
  waitUntil([] { return data().taskVOList.size() > 1; }, "the new board");
  frames(1, 0.1);
  Finger().click(kRenew);
  step(5);
  EXPECT_EQ(data().renewals, 1);
  frames(5, 0.1);
  Finger().click(kRenew);
  waitUntil([] { return data().renewals == 2; }, "another board");
}

TEST_F(BountiesTest, RewardDoesntHideTheNewLevel) {
  enterCity(R"({"level": 3, "exp": 400, "instances": [{"instanceId": 10000, "level": 2}]})",
      {{3, RandomTaskVO::STATE_FINISH}});
  open();
  tapFirst(kList, "Button_Take");
  waitFor("Panel_GetItem");
  waitUntil([this] { return isInReach("Dialog_LevelUpInfo"); }, "the new level in front of the reward");
}

// When the bounty tasks are unlocked, the first board is free. A repeated unlock must not make the player pay for
// another board.
TEST_F(BountiesTest, HigherTownHallUnlocksTheBountyBoard) {
  enterCity(R"({"gold": 9000, "food": 9000, "gem": 500, "level": 5})", {});
  EXPECT_FALSE(sees("Panel_PlayerMainView/Button_Tasks"));
  tapBuilding("TownHall");
  tap("升级");
  tap("Dialog_BuildingUpgrade/Button_OK");
  pass(hours(1));
  waitFor("Panel_PlayerMainView/Button_Tasks");
  waitUntil([] { return data().taskVOList.size() == 5; }, "five tasks");
  open();
  EXPECT_EQ(data().renewals, 1);
}

// Makes progress in all kinds of tasks except for battles and deliveries. The client counts some kinds, and the service
// the others. After the next login, the progress of all tasks must be unchanged.
TEST_F(BountiesTest, ClientAndServiceCountEachKindOfTask) {
  enterCity(R"({"level": 30, "exp": 400000, "gold": 90000, "food": 90000, "gem": 900,
      "tokens": [{"type": "Tok_1", "num": 90000}, {"type": "Tok_4", "num": 900}, {"type": "Tok_5", "num": 900}],
      "item": {"goods": [{"type": "Ite_unitdraft_1", "num": 5}, {"type": "Ite_trainhero_1", "num": 20}]},
      "units": [{"instanceId": 1, "codeName": "Uni_daodun", "level": 1, "isLock": 0, "speciality": []}],
      "equipments": [{"instanceId": 11, "codeName": "Equ_longyin", "level": 1, "advanceCount": 4, "speciality": []}],
      "equipmentFragments": [{"codeName": "Fra_Equ_longyin", "num": 20}],
      "spoils": [{"instanceId": 1000050, "codeName": "Spo_1", "endTime": 0}],
      "instances": [{"instanceId": 10000, "level": 6}, {"instanceId": 10003, "level": 9}, {"instanceId": 10004, "level": 9},
          {"codename": "Draft", "pos": {"x": 15, "y": 14}}, {"codename": "Altar", "pos": {"x": 25, "y": 14}},
          {"codename": "Market", "pos": {"x": 9, "y": 26}}]})",
      {{9}, {10}, {6}, {13}, {2}, {14}, {15}, {16}, {17}, {1}, {7}, {8}});
  const auto has = [](const char* id) { return [id] { return task(id)->num > 0; }; };
  recruit();
  EXPECT_TRUE(has("6")());

  tapBuilding("GoldMine");
  tap("收取");
  waitUntil(has("9"), "gold to count");
  tapBuilding("OilWell");
  tap("收取");
  waitUntil(has("10"), "food to count");

  tapBuilding("GoldMine");
  tap("升级");
  tap("Dialog_BuildingUpgrade/Button_OK");
  EXPECT_FALSE(has("1")());  // the upgrade doesn't count yet, because the player can still cancel it
  pass(std::chrono::minutes(3));
  waitUntil(has("1"), "a building to count");
  tapBuilding("Tree");
  tap("清理");
  tap("Dialog_ObstaclesRemove/Button_OK");
  close("Panel_GetItem");
  waitUntil(has("8"), "a tree to count");

  tapBuilding("Draft");
  tap("征兵");
  take("初级征兵");
  waitUntil(has("2"), "a draft to count");
  close("Panel_Draft");
  tapBuilding("Draft");
  tap("士兵");
  tapFirst("Dialog_SoldierListUI/Box/List_Things", "Button_Card");
  tapFirst("Dialog_SoldierInfoUI/Box/List_Offers", "Button_Take");
  waitUntil(has("14"), "a drill to count");
  close("Dialog_SoldierInfoUI");
  close("Dialog_SoldierListUI");

  tapBuilding("Altar");
  tap("战利品");
  tapFirst("Panel_Spoil/Box/List_Offers", "Button_Take");
  pass(std::chrono::minutes(50));
  tap("领取");
  close("Panel_GetItem");
  EXPECT_TRUE(has("16")());
  close("Panel_Spoil");
  tapBuilding("Altar");
  tap("送别");
  tap("Panel_Altar/Button_OK");
  tap("Dialog_MessageUI/Button_OK");
  close("Panel_GetItem");
  EXPECT_TRUE(has("13")());
  close("Panel_Altar");

  tap("Panel_PlayerMainView/Button_Heroes");
  tap("Dialog_HeroListUI/Button_Card");
  tapFirst("Dialog_HeroDetailInfoUI/Box/List_Gear", "Button_Card");
  tap("Dialog_EquipmentListUI/Button_Card");
  tapFirst("Dialog_HeroDetailInfoUI/Box/List_Gear", "Button_Card");
  take("特性");
  tap("Dialog_EquipmentSpeciality/Button_OK");
  waitUntil(has("15"), "other specialities to count");
  close("Dialog_EquipmentSpeciality");
  close("Dialog_EquipmentInfoUI");
  HeroViewModel::raise((*GameData::PlayerHeroData::Instance().GetAllValues().begin())->GUID, "Level", [] {});
  waitUntil(has("7"), "a hero's level to count");
  close("Dialog_HeroDetailInfoUI");
  close("Dialog_HeroListUI");

  tapBuilding("Market");
  tap("神秘商店");
  tapFirst("Panel_SpecialShop/Box/List_Offers", "Button_Take");
  close("Panel_GetItem");
  EXPECT_TRUE(has("17")());
  close("Panel_SpecialShop");
  expectSameBoardAfterLogin();
}

TEST_F(BountiesTest, TaskButtonLeadsToTheBuildingOfTheTask) {
  enterCity(R"({"instances": [{"instanceId": 10000, "level": 2}]})", {{9}, {3}, {6}, {7}, {10}});
  open();
  tapFirst(kList, "Button_Take");
  waitFor("收取");  // the menu of the mine
  EXPECT_FALSE(sees("Panel_RandomTask"));
}

// If a task is completed too late, it fails, even if the list of tasks isn't open.
TEST_F(BountiesTest, ExpiredTaskFails) {
  constexpr int32_t kRecruit = 6;
  enterCity(R"({"instances": [{"instanceId": 10000, "level": 2}]})", {{kRecruit}});
  pass(hours(25));
  recruit();
  EXPECT_TRUE(task("6")->CheckTaskStatus(RandomTaskVO::STATE_FAIL));
  expectSameBoardAfterLogin();
}

// The list of tasks is updated once a second. So "上交" may still be visible when the time has just ended.
TEST_F(BountiesTest, GoodsCantBeHandedInAfterTheTimeLimit) {
  constexpr int32_t kGiveFood = 12;
  enterCity(R"({"food": 9000, "instances": [{"instanceId": 10000, "level": 2}]})", {{kGiveFood}});
  open();
  const vec2 button = aim([] { return findObject("Button_Take"); }, "the button of the task");
  std::atomic_ref(wallTime).store(wallTime + hours(5));
  Finger().click(button);
  EXPECT_TRUE(task("12")->CheckTaskStatus(RandomTaskVO::STATE_FAIL));
  EXPECT_EQ(local().count("C2S_Random_Task_Add"), 0);
}

TEST_F(BountiesTest, HandingInGoodsAfterTheDailyLimitNeedsConfirmation) {
  constexpr int32_t kGiveFood = 12;
  enterCity(R"({"food": 9000, "instances": [{"instanceId": 10000, "level": 2}]})", {{kGiveFood}});
  data().randomFinishNum = RandomTaskData::MostForToday();
  open();
  for (const char* const answer : {"取消", "确定"}) {
    EXPECT_TRUE(task("12")->CheckTaskStatus(RandomTaskVO::STATE_DOINT));
    tap("上交");
    EXPECT_THAT(message(), testing::HasSubstr("明天"));
    tap(answer);
  }
  EXPECT_TRUE(task("12")->CheckTaskStatus(RandomTaskVO::STATE_FINISH));
  EXPECT_EQ(read("Panel_RandomTask/Text_Time"), "明天可领取");
}

TEST_F(BountiesTest, TaskProgressCountsDespiteALostAnswer) {
  constexpr int32_t kRecruit = 6;
  enterCity(R"({"instances": [{"instanceId": 10000, "level": 2}]})", {{kRecruit}});
  local().add(R"({"when": {"message": "C2S_Trainhero_Train_Hero"}, "but": {"refuse": true}, "times": 1})");
  tapBuilding("TrainHero");
  tap("招募");
  tapFirst("Panel_RecruitUI/Box/List_Ways", "Button_Take");
  tap("Dialog_MessageUI/Button_OK");
  waitUntil([this] { return !sees(kLord); }, "the return to the login");
  EXPECT_TRUE(log.take("SocketError:ConnectionReset"));
  ASSERT_EQ(goOn(), kInTheGame);
  EXPECT_TRUE(task("6")->CheckTaskStatus(RandomTaskVO::STATE_FINISH));
}

TEST_F(BountiesTest, ClientAndServiceResetTheBoardAtTheSameTime) {
  constexpr int32_t kGold = 11;
  enterCity(R"({"gold": 9000, "instances": [{"instanceId": 10000, "level": 2}]})", {{kGold}}, 60);
  open();
  tapFirst(kList, "Button_Take");  // hands in the gold
  tapFirst(kList, "Button_Take");
  close("Panel_GetItem");
  EXPECT_EQ(data().RandomTaskActiveNum(), 70);
  EXPECT_EQ(data().randomFinishNum, 1);
  pass(hours(24));
  waitUntil([] { return data().randomFinishNum == 0; }, "a new day");
  EXPECT_EQ(data().RandomTaskActiveNum(), 70);
  pass(hours(24 * 6));
  waitUntil([] { return data().RandomTaskActiveNum() == 0; }, "a new week");
  EXPECT_EQ(data().CheckTaskActiveReceived("TaskReward_1"), 0);
}

// --- Messages from the service.

class BountyBoardTest : public BountiesTest {
protected:
  void SetUp() override {
    enterCity(R"({"instances": [{"instanceId": 10000, "level": 2}]})", {{6}, {3}, {11, 1}, {7, 1}});
  }
};

TEST_F(BountyBoardTest, ServiceSendsTheProgressOfTasksThatTheClientCantTrack) {
  const auto push = [](const char* id, int num, int state) {
    const Json told{{"messageType", "C2S_Random_Push"}, {"error", 1},
        {"data", {{"tempId", id}, {"action", ""}, {"num", num}, {"state", state}}}};
    SendJsonDataToServerHelper::Instance().responseMessage(ServerJsonPackage(writeJson(told)));
  };
  push("3", 2, 2);
  push("6", 1, 2);   // the number is ignored: the client counts this task itself
  push("11", 5, 3);  // ignored: the player hasn't accepted this task
  EXPECT_EQ(board(), "0 points, 0 turned in; 6: 0 in 2; 3: 2 in 2; 11: 0 in 1; 7: 0 in 1");
  task("3")->State(RandomTaskVO::STATE_FAIL);
  push("3", 3, 3);
  EXPECT_TRUE(task("3")->CheckTaskStatus(RandomTaskVO::STATE_FINISH)) << "the action was done in time";
}

TEST_F(BountyBoardTest, EachRequestReceivesItsOwnReplyOnce) {
  std::vector<std::string> heard;
  const auto hearAs = [&](const char* name) {
    return [&heard, name](const ServerJsonPackage& reply, const ValueList& asked) {
      heard.push_back(fmt::format("{}: {} of {}", name, reply.Data().as_array().size(), asked.at(0).text()));
    };
  };
  HandleMessageRandomTask& server = HandleMessageRandomTask::Instance();
  server.HandleMessage(hearAs("none"), "C2S_Access_Random_Taske", {11});  // gets no answer
  server.HandleMessage(hearAs("first"), "C2S_Random_Task_RefResh", {});
  server.HandleMessage(hearAs("second"), "C2S_Random_Task_RefResh", {});
  waitUntil([&] { return heard.size() == 2; }, "two replies with a board");
  EXPECT_THAT(
      heard, testing::ElementsAre("first: 5 of C2S_Random_Task_RefResh", "second: 5 of C2S_Random_Task_RefResh"));
  EXPECT_EQ(data().renewals, 2);
  EXPECT_TRUE(task("11")->CheckTaskStatus(RandomTaskVO::STATE_DOINT));
  server.HandleMessage("C2S_Give_Up_Random_Task", {"0011"});
  EXPECT_TRUE(task("11")->CheckTaskStatus(RandomTaskVO::STATE_NONE));
}

}  // namespace
}  // namespace Ostra
