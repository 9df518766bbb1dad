#include <ranges>

#include "ServiceCityTest.h"
#include "rules/Bounties.h"
#include "rules/Constants.h"
#include "rules/Days.h"
#include "rules/Gear.h"
#include "service/CityJson.h"
#include "tables/Random_taskTableItem.h"
#include "tables/SpoilTableItem.h"
#include "tables/Unit_draftTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/unitTableItem.h"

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

// Each case names what the city needs before the board offers a task.
TEST_F(BountyTasks, BoardOffersOnlyPossibleTasks) {
  const auto isAskedFor = [this](BountyAction action) {
    have(R"({"gem": 9000})");
    for (int i = 0; i < 40; ++i) {
      const JsonArray told = send("C2S_Random_Task_RefResh");
      for (const Json& task : told.back().at("data").as_array())
        if (jsonText(task.at("action")) == std::to_string(static_cast<int>(action))) return true;
    }
    return false;
  };
  // Only two trees and the old box are left to clear.
  JsonObject cleared = cities.get(kAnn);
  int trees = 0;
  eraseIf(cleared["instances"].as_array(), [&](const Json& thing) {
    const std::string name = jsonText(thing.at("codename"));
    return name == "Rock" || name == "Stump" || (name == "Tree" && ++trees > 2);
  });
  cities.set(kAnn, cleared);
  const struct {
    BountyAction action;
    const char *lacks, *has;
  } kCases[] = {
      {BountyAction::ClearObstacle, R"({"level": 5})",
          R"({"instances": [{"instanceId": 10000, "level": 3}]})"},  // old boxes need this town hall
      {BountyAction::WinRaid, R"({"level": 60})", kRaider},
      {BountyAction::Draft, R"({"level": 60})", R"({"instances": [{"codename": "Draft", "pos": {"x": 15, "y": 14}}]})"},
      {BountyAction::BuyRarity, "{}", R"({"instances": [{"codename": "Market", "pos": {"x": 15, "y": 20}}]})"},
      {BountyAction::Sacrifice, "{}", R"({"instances": [{"codename": "Altar", "pos": {"x": 25, "y": 14}}]})"},
      {BountyAction::OpenSpoil, "{}", R"({"spoils": [{"instanceId": 1000050, "codeName": "Spo_1", "endTime": 0}]})"},
  };
  for (const auto& [action, lacks, has] : kCases) {
    SCOPED_TRACE(static_cast<int>(action));
    have(lacks);
    EXPECT_FALSE(isAskedFor(action));
    have(has);
    EXPECT_TRUE(isAskedFor(action));
  }
}

// Checks the rows of Random_task against the tables that decide how long the actions take, and from which level they
// are possible.
TEST(BountyTable, EachTaskFitsItsLevelAndItsTimeLimit) {
  const GameTables& tables = tablesOfContent();
  const auto most = [&]<class Row>(int32_t Row::* column) {
    return std::ranges::max(tables.get<Row>() | std::views::transform(column));
  };
  // The player may already have used up the day's tries. Then the whole next day must be left.
  constexpr int32_t kHour = 3600, kNextDay = 48 * kHour;
  const rules::GearUpgradeRules gear(tables);
  for (const Random_taskTableItem& task : tables.get<Random_taskTableItem>()) {
    int32_t time = 0, level = 1, num = task.Num;
    // The output of the two buildings that a city can have when it gets its first tasks.
    const auto produced = [&](const char* building) {
      const auto* const row = tables.get<buildingsTableItem>().find(building);
      return 2 * std::min(row->ResourceMax, row->ResourcePerHour * (task.Time / kHour));
    };
    switch (static_cast<BountyAction>(task.Action.number().value())) {
      case BountyAction::UpgradeBuilding: time = most(&buildingsTableItem::BuildingTimeSec); break;
      case BountyAction::FightInArena:
        time = kNextDay;
        num = rules::constant(tables.get<globalsTableItem>(), "ARENA_DAILY_TIMES").NumberValue;
        break;
      case BountyAction::Draft:
        time = kNextDay;
        num = tables.get<Unit_draftTableItem>().begin()->DailyTimes;
        break;
      case BountyAction::CollectGold: num = produced("GoldMine1"); break;
      case BountyAction::CollectFood: num = produced("OilWell1"); break;
      case BountyAction::Recruit:
        time = rules::constant(tables.get<globalsTableItem>(), "HERO_MIDTIME").NumberValue;
        break;
      case BountyAction::UpgradeSoldier: level = gear.soldierAt("Uni_daodun", 2)->CityLevel; break;
      case BountyAction::OpenSpoil: time = 2 * most(&SpoilTableItem::Open_time); break;  // another one may be open
      default: break;
    }
    EXPECT_GE(task.Time, time) << task.ListID.view();
    EXPECT_GE(task.Level, level) << task.ListID.view();
    EXPECT_LE(task.Num, num) << task.ListID.view();
  }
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
