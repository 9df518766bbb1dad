#include "tasks/RandomTaskVO.h"

#include "core/Session.h"
#include "reflection/Type.h"
#include "rules/Bounties.h"
#include "state/JsonNeeds.h"
#include "tables/ExcelData.h"
#include "tables/LanguageManager.h"
#include "tables/Random_taskTableItem.h"
#include "tasks/RandomTaskData.h"

namespace Ostra {

Global<Event<>> RandomTaskVO::OnTaskStateChange;

RandomTaskVO::RandomTaskVO(const Json& task)
    : tempId(needText(task, "tempId")), num(needInt(task, "num")), startTime(needLong(task, "startTime")) {
  fill();
  State(needInt(task, "state"));
}

void RandomTaskVO::fill() {
  constexpr int64_t kMs = 1000;
  constexpr int32_t kRare = 4;  // tasks of quality 4 show the badge of quality 3
  const Random_taskTableItem* const row = ExcelData::GetRandom_taskTableItem(tempId);
  if (!row) return;
  name = LanguageManager::GetLanguageText(row->NameTextID);
  desc = LanguageManager::GetLanguageText(row->InfoTextID);
  icon = row->Icon;
  quality = row->Quality;
  topIcon = fmt::format("randomtask_quality_{}", quality < 1 ? 1 : quality == kRare ? kRare - 1 : quality);
  statusIcon = "bar_status_";
  action = row->Action.number().value_or(0);
  pointNum = row->Num;
  needReq = row->Require_req;
  getReq = row->Reward;
  limitTime = row->Time * kMs;
  weekTaskPointNum = row->Get_randomtask_point;
  showType = row->ShowType;
}

void RandomTaskVO::State(int32_t state) {
  state_ = state;
  EventHelper::Do(*OnTaskStateChange);
}

bool RandomTaskVO::CheckIsDonateTask() const {
  return action == static_cast<int32_t>(BountyAction::DeliverGold) ||
         action == static_cast<int32_t>(BountyAction::DeliverFood);
}

void RandomTaskVO::AddNum(int32_t value) {
  num = static_cast<int32_t>(std::min<int64_t>(int64_t{num} + value, pointNum));
  if (num == pointNum) State(STATE_FINISH);
}

bool RandomTaskVO::CheckTaskTime() {
  if (!rules::isOverdue(startTime, session().serverNowMilliseconds(), limitTime)) return false;
  State(STATE_FAIL);
  return true;
}

int64_t RandomTaskVO::GetTaskTime() {
  if (!CheckTaskStatus(STATE_DOINT)) return limitTime;
  const int64_t left = startTime + limitTime - session().serverNowMilliseconds();
  if (left < 0) CheckTaskTime();
  return left;
}

const MemberTable<RandomTaskVO> kRandomTaskVO = Members<&RandomTaskVO::tempId, &RandomTaskVO::num, &RandomTaskVO::name,
    &RandomTaskVO::desc, &RandomTaskVO::icon, &RandomTaskVO::topIcon, &RandomTaskVO::statusIcon, &RandomTaskVO::needReq,
    &RandomTaskVO::getReq, &RandomTaskVO::quality, &RandomTaskVO::showType, &RandomTaskVO::pointNum,
    &RandomTaskVO::weekTaskPointNum, &RandomTaskVO::limitTime, taking<>(&RandomTaskVO::State),
    &RandomTaskVO::CheckTaskStatus, &RandomTaskVO::CheckIsDonateTask, &RandomTaskVO::GetTaskTime, &RandomTaskVO::action,
    &RandomTaskVO::OnTaskStateChange, &RandomTaskVO::STATE_NONE, &RandomTaskVO::STATE_DOINT,
    &RandomTaskVO::STATE_FINISH, &RandomTaskVO::STATE_FAIL>{};

}  // namespace Ostra
