#include "Tasks.h"

#include <algorithm>

#include "../Handlers.h"
#include "net/messages/City.h"
#include "tables/Random_taskTableItem.h"
#include "tables/Random_task_rewardTableItem.h"
#include "tables/Random_task_weightTableItem.h"
#include "tables/obstaclesTableItem.h"
#include "tables/vipPrivilegeTableItem.h"

// The board of bounty tasks.
namespace Ostra {

namespace {

JsonObject& boardOf(City& city) { return groupIn(city.stored, field::kBounties); }
// Returns the tasks, without those that an update of the tables has removed.
JsonArray& tasksOf(City& city) {
  JsonArray& tasks = listIn(boardOf(city), key::kBountyTasks);
  const auto& kinds = city.tables.get<Random_taskTableItem>();
  eraseIf(tasks, [&](const Json& task) { return !kinds.find(textIn(task, key::kTaskId)); });
  return tasks;
}
const Random_taskTableItem& kindOf(City& city, const JsonObject& task) {
  return *city.tables.get<Random_taskTableItem>().find(textIn(task, key::kTaskId));
}

JsonObject& taskOf(City& city, const std::string& id, std::initializer_list<BountyState> states) {
  for (Json& each : tasksOf(city)) {
    JsonObject& task = each.as_object();
    if (textIn(task, key::kTaskId) == id && std::ranges::count(states, number(task, key::kState))) return task;
  }
  throw Refusal("The bounty task {} isn't on the board, or its state doesn't allow this request", id);
}

void failOverdue(City& city, WallTime now) {
  for (Json& each : tasksOf(city)) {
    JsonObject& task = each.as_object();
    constexpr int64_t kMs = 1000;
    if (number(task, key::kState) == BountyAccepted &&
        rules::isOverdue(task[key::kStartTime].to_number<int64_t>(), toMs(now), kindOf(city, task).Time * kMs))
      task[key::kState] = BountyFailed;
  }
}
void failOverdue(City& city) { failOverdue(city, city.now); }

bool canBeCleared(City& city, const JsonObject& thing) {
  const auto* const kind = city.tables.get<obstaclesTableItem>().find(nameOf(thing) + std::to_string(levelOf(thing)));
  return kind && city.meets(*kind) && city.hasFunction(rules::functionOf(*kind));
}

// Returns false if the player hasn't unlocked what the task asks for, or the city lacks the building, the chest or the
// obstacles for it.
bool canBeDone(City& city, const Random_taskTableItem& kind) {
  switch (static_cast<BountyAction>(kind.Action.number().value_or(0))) {
    case BountyAction::WinRaid: return city.hasFunction("Button_lueduo");
    case BountyAction::FightInArena: return city.hasFunction("Map_Arena");
    case BountyAction::Sacrifice: return city.hasFunction("Build_xianji");
    case BountyAction::BuyRarity: return city.hasFunction("Build_shenmishangdian");
    case BountyAction::Draft: return city.levelOfBuilding("Draft") > 0;
    case BountyAction::OpenSpoil:
      return city.levelOfBuilding("Altar") > 0 && !listIn(city.stored, field::kSpoils).empty();
    case BountyAction::ClearObstacle:
      return std::ranges::count_if(
                 city.things(), [&](const Json& each) { return canBeCleared(city, each.as_object()); }) >= kind.Num;
    default: return true;
  }
}

// Adds new tasks to those on the board, but not the one that the player has just turned in.
void fillBoard(City& city, std::string_view last = {}) {
  constexpr size_t kTasks = 5;
  JsonArray& board = tasksOf(city);
  const auto isThere = [&](std::string_view id) {
    return std::ranges::any_of(board, [&](const Json& task) { return textIn(task, key::kTaskId) == id; });
  };
  std::vector<std::string_view> candidates;
  for (const Random_task_weightTableItem& row : city.tables.get<Random_task_weightTableItem>())
    if (const auto* const kind = city.tables.get<Random_taskTableItem>().find(row.ListID);
        kind && kind->Level <= city.level() && row.ListID != last && !isThere(row.ListID) && canBeDone(city, *kind))
      candidates.push_back(row.ListID);
  Random chance = city.randomNumbers();
  while (!candidates.empty() && board.size() < kTasks) {
    const auto drawn = candidates.begin() + chance.whole(0, static_cast<int32_t>(candidates.size()));
    const auto* const kind = city.tables.get<Random_taskTableItem>().find(*drawn);
    board.push_back({{key::kTaskId, *drawn}, {key::kNum, 0}, {key::kState, BountyOffered}, {key::kStartTime, 0},
        {key::kAction, kind->Action.view()}});
    candidates.erase(drawn);
  }
}

// The first renewal of a day is free.
Json refreshBoard(City& city, const C2S_Random_Task_RefResh&) {
  failOverdue(city);
  const auto isReplaced = [](const Json& task) { return rules::isReplaced(number(task, key::kState)); };
  if (!tasksOf(city).empty() && std::ranges::none_of(tasksOf(city), isReplaced))
    throw Refusal("The board has no task that can be replaced");
  const int32_t times = number(boardOf(city), key::kRenewals);
  if (const int32_t price = rules::boardPrice(times))
    city.payGems(city.global(fmt::format("RANDOMTASK_REFRESH_COST_NUM_{}", price)));
  boardOf(city)[key::kRenewals] = times + 1;
  eraseIf(tasksOf(city), isReplaced);
  fillBoard(city);
  return tasksOf(city);
}

void take(City& city, const C2S_Access_Random_Taske& asked) {
  failOverdue(city);
  JsonObject& task = taskOf(city, asked.tempId, {BountyOffered, BountyFailed});
  task[key::kState] = BountyAccepted;
  task[key::kNum] = 0;
  task[key::kStartTime] = toMs(city.now);
}

void giveUpTask(City& city, const C2S_Give_Up_Random_Task& asked) {
  JsonObject& task = taskOf(city, asked.tempId, {BountyAccepted});
  task[key::kState] = BountyOffered;
  task[key::kNum] = task[key::kStartTime] = 0;
}

void deliverGoods(City& city, const C2S_Random_Task_Add& asked) {
  failOverdue(city);
  JsonObject& task = taskOf(city, asked.tempId, {BountyAccepted});
  const Random_taskTableItem& kind = kindOf(city, task);
  if (kind.Require_req.empty()) throw Refusal("The task {} needs no goods", asked.tempId);
  const City::Prices wanted = city.prices(kind.Require_req);
  city.pay(wanted);
  task[key::kState] = BountyDone;
  task[key::kNum] = wanted.at(0).num;
}

// --- Rewards of tasks. Tasks also give points, which open further prizes. Points are reset each week.

constexpr int32_t kOpen = 1, kTaken = 2;  // states of a prize

Json finishTask(City& city, const C2S_Random_Task_Finish& asked) {
  const JsonObject task = taskOf(city, asked.tempId, {BountyDone});
  const Random_taskTableItem& kind = kindOf(city, task);
  JsonObject& board = boardOf(city);
  const int32_t vip = city.vipLevel();
  const auto* const most = city.tables.get<vipPrivilegeTableItem>().find(fmt::format("RandomTaskDoneDayCount{}", vip));
  const int32_t done = number(board, key::kTasksToday);
  if (!most || done >= toInt(most->ModifyValue)) throw Refusal("The limit of {} tasks a day is reached", done);
  city.gain(std::string_view(kind.Reward));
  board[key::kTasksToday] = done + 1;
  const int32_t points = number(board, key::kPointsOfWeek) + kind.Get_randomtask_point;
  board[key::kPointsOfWeek] = points;
  JsonArray& open = listIn(board, key::kPrizes);
  for (const auto& prize : city.tables.get<Random_task_rewardTableItem>())
    if (points >= prize.Point &&
        std::ranges::none_of(open, [&](const Json& each) { return textIn(each, key::kEntryId) == prize.ListID; }))
      open.push_back({{key::kEntryId, prize.ListID.view()}, {key::kState, kOpen}});
  eraseIf(tasksOf(city), [&](const Json& each) { return textIn(each, key::kTaskId) == asked.tempId; });
  fillBoard(city, asked.tempId);
  return tasksOf(city);
}

void takePointPrize(City& city, const C2S_Random_Task_Reward_Receive& asked) {
  const auto* const prize = city.tables.get<Random_task_rewardTableItem>().find(asked.listID);
  for (Json& each : listIn(boardOf(city), key::kPrizes)) {
    if (!prize || textIn(each, key::kEntryId) != prize->ListID || each.at(key::kState) == kTaken) continue;
    each.as_object()[key::kState] = kTaken;
    city.gain(std::string_view(prize->Reward));
    return;
  }
  throw Refusal("The prize '{}' isn't available", asked.listID);
}

const Handlers kTasks = {refreshBoard, take, giveUpTask, deliverGoods, finishTask, takePointPrize};

}  // namespace

void countBountyAction(City& city, BountyAction deed, int32_t amount) {
  countBountyAction(city, deed, amount, city.now);
}

void countBountyAction(City& city, BountyAction deed, int32_t amount, WallTime done) {
  failOverdue(city, done);
  for (Json& each : tasksOf(city)) {
    JsonObject& task = each.as_object();
    const Random_taskTableItem& kind = kindOf(city, task);
    if (number(task, key::kState) != BountyAccepted || kind.Action.number() != static_cast<int32_t>(deed)) continue;
    const int32_t reached = std::min(number(task, key::kNum) + amount, kind.Num);
    task[key::kNum] = reached;
    if (reached == kind.Num) task[key::kState] = BountyDone;
    if (rules::isCountedByService(static_cast<int32_t>(deed)))
      city.tell("C2S_Random_Push", {{"tempId", task[key::kTaskId]}, {"action", task[key::kAction]}, {"num", reached},
                                       {"state", task[key::kState]}});
  }
}

void beginTasksOfDay(City& city) {
  for (const JsonKey counted : {key::kTasksToday, key::kRenewals}) boardOf(city)[counted] = 0;
}

void beginTasksOfWeek(City& city) {
  for (const Json& each : listIn(boardOf(city), key::kPrizes))  // the player gets the prizes that are left
    if (const auto* const prize = city.tables.get<Random_task_rewardTableItem>().find(textIn(each, key::kEntryId));
        prize && each.at(key::kState) != kTaken)
      city.gain(std::string_view(prize->Reward));
  boardOf(city)[key::kPointsOfWeek] = 0;
  boardOf(city)[key::kPrizes] = JsonArray();
}

}  // namespace Ostra
