#include "tasks/HandleMessageRandomTask.h"

#include <algorithm>

#include "core/Session.h"
#include "heroes/BuildingAddress.h"
#include "rules/UpgradeTerms.h"
#include "state/CityHooks.h"
#include "tables/ExcelData.h"
#include "tables/TimeHelper.h"
#include "tables/reqTableItem.h"
#include "tasks/RandomTaskData.h"

namespace Ostra {

namespace {

RandomTaskData& board() { return RandomTaskData::Instance(); }

// Returns the task with the id in the first argument; null: it isn't on the board, or in none of these states. Zeros
// before the id are ignored.
std::shared_ptr<RandomTaskVO> taskOf(const ValueList& arguments, std::initializer_list<int32_t> states) {
  const std::string id = std::to_string(jsonInteger<int32_t>(Json(arguments.at(0).text())));
  const auto found = std::ranges::find_if(board().taskVOList,
      [&](const auto& task) { return task->tempId == id && std::ranges::count(states, task->State()) > 0; });
  return found == board().taskVOList.end() ? nullptr : *found;
}

void turnIn(const ValueList& arguments, WallTime) {
  const auto task = taskOf(arguments, {RandomTaskVO::STATE_FINISH});
  if (task && task->weekTaskPointNum > 0) board().UpdateRandomTaskActive(task->weekTaskPointNum);
}

void accept(const ValueList& arguments, WallTime now) {
  const auto task = taskOf(arguments, {RandomTaskVO::STATE_NONE, RandomTaskVO::STATE_FAIL});
  if (!task) return;
  task->num = 0;
  task->startTime = TimeHelper::DateTimeToJavaLongTime(now);
  task->State(RandomTaskVO::STATE_DOINT);
}

void giveUp(const ValueList& arguments, WallTime) {
  const auto task = taskOf(arguments, {RandomTaskVO::STATE_DOINT});
  if (!task) return;
  task->num = 0;
  task->startTime = 0;
  task->State(RandomTaskVO::STATE_NONE);
}

void handIn(const ValueList& arguments, WallTime) {
  const auto task = taskOf(arguments, {RandomTaskVO::STATE_DOINT});
  if (!task) return;
  if (const reqTableItem* const wanted = ExcelData::GetreqTableItem(task->needReq))
    task->num = wanted->GetResNumByIndex(0);
  task->State(RandomTaskVO::STATE_FINISH);
}

void takeChest(const ValueList& arguments, WallTime) {
  board().UpdateRandomTaskActiveStatus(arguments.at(0).as<std::string>());
}

void renew(const ValueList&, WallTime) { ++board().renewals; }

struct BoardRequest {
  std::string_view type;
  void (*show)(const ValueList& arguments, WallTime now);  // updates the board at once, before the server has answered
  bool bringsBoard = false;
};
constexpr BoardRequest kRequests[] = {
    {"C2S_Random_Task_RefResh", &renew, true},
    {"C2S_Random_Task_Finish", &turnIn, true},
    {"C2S_Random_Task_Reward_Receive", &takeChest},
    {"C2S_Access_Random_Taske", &accept},
    {"C2S_Give_Up_Random_Task", &giveUp},
    {"C2S_Random_Task_Add", &handIn},
};

}  // namespace

void HandleMessageRandomTask::HandleMessage(
    const UIHandler& handler, const std::string& messageType, const ValueList& arguments) {
  const BoardRequest* const request = std::ranges::find(kRequests, messageType, &BoardRequest::type);
  const bool isKnown = request != std::end(kRequests);  // other requests don't change the board
  SendJsonDataToServerHelper& server = SendJsonDataToServerHelper::Instance();
  const BuildingAddress hall = BuildingAddress::townHall();
  const WallTime now = session().serverNow();
  if (isKnown && request->bringsBoard)
    server.AwaitReply(messageType, [=](const ServerJsonPackage& reply) {
      board().ResetRandomTask(reply.Data());
      if (messageType == "C2S_Random_Task_Finish") ++board().randomFinishNum;
      ValueList asked = arguments;
      asked.insert(asked.begin(), messageType);
      EventHelper::Do(handler, reply, asked);
    });
  server.SendParam(now, messageType, hall.group, hall.id, arguments);
  if (isKnown) request->show(arguments, now);
}

const MemberTable<HandleMessageRandomTask> kHandleMessageRandomTask = {
    {"HandleMessage",
        +[](std::string messageType, ValueList arguments) {
          HandleMessageRandomTask::Instance().HandleMessage(messageType, arguments);
        }},
    {"HandleMessage",
        +[](Callback<> done, std::string messageType, ValueList arguments) {
          HandleMessageRandomTask::Instance().HandleMessage(
              [done](const ServerJsonPackage&, const ValueList&) { done(); }, messageType, arguments);
        }},
};

}  // namespace Ostra
