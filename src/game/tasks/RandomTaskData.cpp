#include "tasks/RandomTaskData.h"

#include <algorithm>

#include "core/Session.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptPlayerExploreData.h"
#include "net/Messages.h"
#include "state/GameTimeManager.h"
#include "state/JsonNeeds.h"
#include "state/PlayerData.h"
#include "state/UnlockFunctionHelper.h"
#include "state/VipData.h"
#include "tables/ExcelData.h"
#include "tables/Function_unlockTableItem.h"
#include "tables/Globals.h"
#include "tables/Random_task_rewardTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tasks/HandleMessageRandomTask.h"
#include "town/BuildingInfo.h"

namespace Ostra {

namespace {

constexpr const char* kFunction = "Button_xuanshang";  // row of the bounty tasks in the table Function_unlock

}  // namespace

RandomTaskData::RandomTaskData() {
  GameTimeManager::Instance().OnNextDay += {this, &RandomTaskData::ResetDailyTask};
  *BuildingInfo::OnTaskProcess += {this, &RandomTaskData::handleCollected};
  onReply<Json>("C2S_Random_Push", {this, &RandomTaskData::handleC2S_Random_Push});
}

// --- The board.

void RandomTaskData::Init(const Json& city) {
  const Json& board = needJson(city, "randomTaskVO");
  lastRefreshActiveTimes = needLong(board, "lastRefreshActiveTimes");
  randomFinishNum = needInt(board, "randomFinishNum");
  renewals = member(board, "renewals") ? needInt(board, "renewals") : 0;
  ResetRandomTask(needJson(board, "randomTasks"));
  taskActiveVOList.clear();
  for (const Json& chest : needList(board, "randomActives"))
    taskActiveVOList.push_back({needText(chest, "id"), needInt(chest, "state")});
  RandomTaskActiveNum(needInt(board, "randomTaskActiveNum"));
}

void RandomTaskData::ResetRandomTask(const Json& tasks) {
  taskVOList.clear();
  for (const Json& task : tasks.as_array()) taskVOList.push_back(std::make_shared<RandomTaskVO>(task));
  EventHelper::Do(*RandomTaskVO::OnTaskStateChange);
}

// --- Counting.

// Counts an action of the player for the accepted tasks. If the time for a task is over, the task fails instead, even
// if no screen shows it. The server does the same.
void RandomTaskData::count(BountyAction deed, int32_t amount) {
  const auto tasks = taskVOList;  // a copy, because listeners may change the board
  for (const auto& task : tasks)
    if (task->CheckTaskStatus(RandomTaskVO::STATE_DOINT) && task->action == static_cast<int32_t>(deed) &&
        !task->CheckTaskTime())
      task->AddNum(amount);
}

void RandomTaskData::handleCollected(std::string group, int32_t amount) {
  const auto rows = ExcelData::GetbuildingsDic();
  const auto* const producer =
      std::ranges::find_if(rows, [&](const buildingsTableItem& row) { return row.Group == group; });
  if (producer == rows.end()) return;
  if (const auto action = rules::actionOfCollecting(producer->ProducesResource)) count(*action, amount);
}

void RandomTaskData::handleC2S_Random_Push(const Json& told) {
  const std::string id = needText(told, "tempId");
  const int32_t num = needInt(told, "num"), state = needInt(told, "state");
  const auto tasks = taskVOList;
  for (const auto& task : tasks) {
    // The time for the task may be over by now. The service also counts work that ended in time.
    if (task->tempId != id ||
        !(task->CheckTaskStatus(RandomTaskVO::STATE_DOINT) || task->CheckTaskStatus(RandomTaskVO::STATE_FAIL)))
      continue;
    if (rules::isCountedByService(task->action)) task->num = num;
    task->State(state);
  }
}

void RandomTaskData::ResetDailyTask() {
  randomFinishNum = renewals = 0;
  GetWeekRefreshTime();
}

// --- New boards.

bool RandomTaskData::IsOpen() { return UnlockFunctionHelper::IsUnlock(kFunction); }

void RandomTaskData::FuncUnLock(const std::string& buildCodename, int32_t curLevel, int32_t preLevel) {
  if (curLevel == preLevel) return;
  const Function_unlockTableItem* const row = ExcelData::GetFunction_unlockTableItem(kFunction);
  if (row && !buildCodename.empty() && row->Building == buildCodename && row->Building_level == curLevel &&
      (row->City_level <= 0 || row->City_level == player().level()))
    HandleMessageRandomTask::Instance().HandleMessage("C2S_Random_Task_RefResh", {});
  if (const auto& explorer = HotScriptClassMapping::PlayerExploreData)
    explorer->CheckExploreNewStage(buildCodename, curLevel);
}

bool RandomTaskData::CheckRefresh() const {
  return taskVOList.empty() ||
         std::ranges::any_of(taskVOList, [](const auto& task) { return rules::isReplaced(task->State()); });
}

QDNWDef::DefReq RandomTaskData::GetRefreshDefReq(int32_t idx) const {
  const std::string_view type = Globals::text(fmt::format("RANDOMTASK_REFRESH_COST_TYPE_{}", idx));
  return QDNWDef::DefInstance::createDefReq(
      std::string(type), Globals::number(fmt::format("RANDOMTASK_REFRESH_COST_NUM_{}", idx)));
}

std::vector<CostLine> RandomTaskData::NextBoardCost() const {
  const int32_t price = rules::boardPrice(renewals);
  if (price == 0) return {};
  const QDNWDef::DefReq cost = GetRefreshDefReq(price);
  return CostLine::of({{ReqBaseData::getGroupType(cost.codename), cost.codename, cost.num}});
}

int32_t RandomTaskData::MostForToday() {
  return VipJurisdictionManager::Instance().GetVipJurisdictionValue(VipJurisdictionType::RandomTaskDoneDayCount);
}
bool RandomTaskData::CheckTaskDailyFinishNum() const { return randomFinishNum >= MostForToday(); }

// --- The points of the week, and the chests that they open.

void RandomTaskData::RandomTaskActiveNum(int32_t points) {
  randomTaskActiveNum_ = points;
  EventHelper::Do(OnUpdateTaskActiveStatus);
}

int64_t RandomTaskData::GetWeekRefreshTime() {
  constexpr int64_t kMs = 1000;
  const int64_t now = session().serverNowMilliseconds() / kMs * kMs;
  if (rules::beginWeek(lastRefreshActiveTimes, now)) ResetRandomTaskActives();
  return lastRefreshActiveTimes + rules::kWeek - now;
}

void RandomTaskData::ResetRandomTaskActives() {
  taskActiveVOList.clear();
  RandomTaskActiveNum(0);
}

int32_t RandomTaskData::CheckTaskActiveReceived(const std::string& listID) const {
  const Random_task_rewardTableItem* const row = ExcelData::GetRandom_task_rewardTableItem(listID);
  if (!row || randomTaskActiveNum_ < row->Point) return 0;
  const bool isTaken = std::ranges::any_of(taskActiveVOList, [&](const RandomTaskActiveVO& chest) {
    return chest.ListID == listID && chest.state == RandomTaskActiveVO::STATE_ALREADY_RECEIVE;
  });
  return isTaken ? 2 : 1;
}

bool RandomTaskData::HasReward() const {
  const bool isDone = std::ranges::any_of(
      taskVOList, [](const auto& task) { return task->CheckTaskStatus(RandomTaskVO::STATE_FINISH); });
  return (isDone && !CheckTaskDailyFinishNum()) ||
         std::ranges::any_of(ExcelData::GetRandom_task_rewardDic(),
             [&](const auto& chest) { return CheckTaskActiveReceived(std::string(chest.ListID)) == 1; });
}

void RandomTaskData::UpdateRandomTaskActive(int32_t activeNum) {
  RandomTaskActiveNum(randomTaskActiveNum_ + activeNum);
  for (const Random_task_rewardTableItem& row : ExcelData::GetRandom_task_rewardDic())
    if (randomTaskActiveNum_ >= row.Point &&
        std::ranges::count(taskActiveVOList, row.ListID.str(), &RandomTaskActiveVO::ListID) == 0)
      taskActiveVOList.push_back({row.ListID.str()});
}

void RandomTaskData::UpdateRandomTaskActiveStatus(const std::string& listID) {
  for (RandomTaskActiveVO& chest : taskActiveVOList)
    if (chest.ListID == listID) chest.state = RandomTaskActiveVO::STATE_ALREADY_RECEIVE;
  EventHelper::Do(OnUpdateTaskActiveStatus);
}

const MemberTable<RandomTaskActiveVO> kRandomTaskActiveVO = Members<&RandomTaskActiveVO::ListID,
    &RandomTaskActiveVO::state, &RandomTaskActiveVO::STATE_NONE, &RandomTaskActiveVO::STATE_ALREADY_RECEIVE>{};

// Scripts call these functions to report actions of the player for the bounty tasks.
template <BountyAction deed>
void countActions(int32_t amount) {
  RandomTaskData::Instance().count(deed, amount);
}
template <BountyAction deed>
void countOneAction() {
  countActions<deed>(1);
}

const MemberTable<RandomTaskData> kRandomTaskData = {
    {"Panel_RecruitUIScript_OnTaskProcess", &countActions<BountyAction::Recruit>},
    {"Panel_AltarScript_OnTaskProcess", &countActions<BountyAction::Sacrifice>},
    {"DraftItemUIScript_OnTaskProcess", &countOneAction<BountyAction::Draft>},
    {"OnDialog_SoldierPracticeScript_TaskProcess", &countOneAction<BountyAction::UpgradeSoldier>},
    {"OnDialog_EquipmentRefreshSpecialScript_TaksProcess", &countOneAction<BountyAction::RefreshEquipment>},
    {"OnPanel_SpoilOpenTaskProcress", &countOneAction<BountyAction::OpenSpoil>},
    {"OnPanel_SpecialShopScript_TaskProcess", &countOneAction<BountyAction::BuyRarity>},
    Members<&RandomTaskData::Instance, taking<>(&RandomTaskData::RandomTaskActiveNum), &RandomTaskData::taskVOList,
        &RandomTaskData::taskActiveVOList, &RandomTaskData::randomFinishNum, &RandomTaskData::OnUpdateTaskActiveStatus,
        &RandomTaskData::IsOpen, &RandomTaskData::CheckRefresh, &RandomTaskData::GetRefreshDefReq,
        &RandomTaskData::NextBoardCost, &RandomTaskData::CheckTaskDailyFinishNum, &RandomTaskData::MostForToday,
        &RandomTaskData::GetWeekRefreshTime, &RandomTaskData::CheckTaskActiveReceived, &RandomTaskData::HasReward>{},
};

}  // namespace Ostra
