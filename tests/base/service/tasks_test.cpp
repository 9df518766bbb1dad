#include "ServiceCityTest.h"
#include "rules/Days.h"
#include "tables/Random_taskTableItem.h"

namespace Ostra {
namespace {

using std::chrono::hours, std::chrono::minutes;

class BountyTasks : public ServiceCity {
protected:
  void SetUp() override {
    ServiceCity::SetUp();
    have(R"({"instances": [{"instanceId": 10000, "level": 2}]})");  // a town hall of level 2 unlocks the bounty tasks
  }
  // Replaces the tasks on the board by these, and accepts them.
  void haveTasks(std::vector<int> ids) {
    JsonArray board;
    for (const int id : ids)
      board.push_back({{"tempId", std::to_string(id)}, {"num", 0}, {"state", 1}, {"startTime", 0}, {"action", ""}});
    JsonObject kept = cities.get(kAnn);
    kept["randomTaskVO"].as_object()["randomTasks"] = board;
    kept["food"] = 5000;
    cities.set(kAnn, kept);
    for (const int id : ids) send("C2S_Access_Random_Taske", {std::to_string(id)});
  }
  Json board() { return city().at("randomTaskVO"); }
  Json task(size_t i) { return board().at("randomTasks").at(i); }
  // Returns the id of a task with this action.
  static int asking(int action) {
    for (const auto& row : tablesOfContent().get<Random_taskTableItem>())
      if (row.Action.number() == action) return *row.ListID.number();
    throw Error("No task asks for {}", action);
  }
};

TEST_F(BountyTasks, BoardHasFiveTasksAndOneFreeRenewalPerDay) {
  const JsonArray first = send("C2S_Random_Task_RefResh");
  EXPECT_EQ(pushes(first), "");
  EXPECT_EQ(first.back().at("data").as_array().size(), 5u);
  const std::string taken = jsonText(first.back().at("data").at(2).at("tempId"));
  send("C2S_Access_Random_Taske", {taken});
  const JsonArray second = send("C2S_Random_Task_RefResh");
  EXPECT_EQ(pushes(second), "-Gem 10");
  EXPECT_EQ(second.back().at("data").at(0).at("tempId"), Json(taken));  // an accepted task stays on the board
  EXPECT_EQ(second.back().at("data").as_array().size(), 5u);
  now += hours(24);
  EXPECT_EQ(pushes(send("C2S_Random_Task_RefResh")), "");
}

TEST_F(BountyTasks, UnknownTaskIsReplaced) {
  JsonObject kept = cities.get(kAnn);
  kept["randomTaskVO"].as_object()["randomTasks"] = parseJson(
      R"([{"tempId": "99999", "num": 0, "state": 2, "startTime": 0, "action": "1"}])", "a task without a kind");
  cities.set(kAnn, kept);
  EXPECT_EQ(send("C2S_Random_Task_RefResh").back().at("data").as_array().size(), 5u);
  EXPECT_NE(task(0).at("tempId"), Json("99999"));
}

// Without a draft office, the board has no tasks that ask for a draft.
TEST_F(BountyTasks, BoardOffersOnlyPossibleTasks) {
  have(R"({"level": 60, "gem": 9000})");
  const auto isAskedFor = [this](int action) {
    for (int i = 0; i < 40; ++i) {
      const JsonArray told = send("C2S_Random_Task_RefResh");
      for (const Json& task : told.back().at("data").as_array())
        if (jsonText(task.at("action")) == std::to_string(action)) return true;
    }
    return false;
  };
  EXPECT_FALSE(isAskedFor(13));
  have(R"({"instances": [{"codename": "Draft", "pos": {"x": 15, "y": 14}}]})");
  EXPECT_TRUE(isAskedFor(13));
}

TEST_F(BountyTasks, TaskProgressIsCountedAndRewarded) {
  constexpr int kUpgrade = 1, kGiveGold = 7, kCollectGold = 9;
  have(R"({"level": 5, "instances": [{"instanceId": 10000, "level": 3}]})");
  haveTasks({asking(kUpgrade), asking(kCollectGold), asking(kGiveGold)});
  send("C2S_Building_Upgrade", {"0", "2"}, kMine);
  now += minutes(3);
  const JsonArray told = send("C2S_Building_Complete", {std::to_string(kMine), "0"});
  const auto push =
      std::ranges::find(told, Json("C2S_Random_Push"), [](const Json& each) { return each.at("messageType"); });
  ASSERT_NE(push, told.end());  // the client doesn't count upgrades of buildings itself
  EXPECT_EQ(push->at("data").at("state"), 3);

  const std::string upgraded = std::to_string(asking(kUpgrade)), given = std::to_string(asking(kGiveGold));
  EXPECT_EQ(pushes(send("C2S_Random_Task_Finish", {upgraded})), "Exp_City 40, Ite_trainhero_1 1");
  EXPECT_THROW(send("C2S_Random_Task_Finish", {upgraded}), Refusal);
  EXPECT_EQ(board().at("randomTaskActiveNum"), 10);
  EXPECT_EQ(board().at("randomFinishNum"), 1);

  EXPECT_THROW(send("C2S_Random_Task_Finish", {given}), Refusal);
  EXPECT_EQ(pushes(send("C2S_Random_Task_Add", {given})), "-Gold 2000");
  EXPECT_EQ(task(1).at("state"), 3);
  EXPECT_THROW(send("C2S_Random_Task_Add", {std::to_string(asking(kCollectGold))}), Refusal);

  now += hours(1);
  send("C2S_Collect_Resource", {std::to_string(kMine), "70", "0"});
  EXPECT_EQ(task(0).at("num"), 70);
}

TEST_F(BountyTasks, TasksExpireAndAreLimitedPerDay) {
  haveTasks({asking(7)});
  now += hours(5);  // the time limit was four hours
  EXPECT_THROW(send("C2S_Random_Task_Add", {std::to_string(asking(7))}), Refusal);
  send("C2S_Access_Random_Taske", {std::to_string(asking(7))});  // accepts the task again
  now += hours(5);
  send("C2S_Access_Random_Taske", {std::to_string(asking(7))});
  have(R"({"gold": 9000, "food": 9000})");
  const auto handIn = [&](int action) {
    haveTasks({asking(action)});
    have(R"({"gold": 9000, "food": 9000})");
    send("C2S_Random_Task_Add", {std::to_string(asking(action))});
    send("C2S_Random_Task_Finish", {std::to_string(asking(action))});
  };
  for (const int action : {7, 8, 7, 8, 7}) handIn(action);
  EXPECT_THROW(handIn(8), Refusal);
  now += hours(24);
  handIn(8);
}

TEST_F(BountyTasks, TaskPointsUnlockWeeklyRewards) {
  JsonObject kept = cities.get(kAnn);
  kept["randomTaskVO"].as_object()["randomTaskActiveNum"] = 45;
  cities.set(kAnn, kept);
  EXPECT_THROW(send("C2S_Random_Task_Reward_Receive", {"TaskReward_2"}), Refusal);
  haveTasks({asking(7)});
  send("C2S_Random_Task_Add", {std::to_string(asking(7))});
  send("C2S_Random_Task_Finish", {std::to_string(asking(7))});
  EXPECT_EQ(pushes(send("C2S_Random_Task_Reward_Receive", {"TaskReward_2"})), "Gem 20, Ite_baoxiang_2 1");
  EXPECT_THROW(send("C2S_Random_Task_Reward_Receive", {"TaskReward_2"}), Refusal);

  const WallTime monday = rules::beginningOfWeek(rules::weekOf(now) + 1);
  now = monday - minutes(1);
  EXPECT_EQ(board().at("randomTaskActiveNum"), 55);
  // The client adds a week to this time, and shows the time that is left.
  EXPECT_EQ(fromMs(board().at("lastRefreshActiveTimes")), monday - hours(24 * 7));
  now = monday;
  // The player gets the prize that wasn't taken.
  const std::string gains = pushes(send("C2S_Get_Point_Count", {"Pnt_AP"}));
  EXPECT_TRUE(gains.starts_with("Gem 10, Ite_baoxiang_1 1")) << gains;
  EXPECT_EQ(board().at("randomTaskActiveNum"), 0);
  EXPECT_THROW(send("C2S_Random_Task_Reward_Receive", {"TaskReward_1"}), Refusal);
}

}  // namespace
}  // namespace Ostra
