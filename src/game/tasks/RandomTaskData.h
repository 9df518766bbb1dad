#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "rules/Bounties.h"
#include "tasks/RandomTaskVO.h"
#include "viewmodels/Offer.h"

namespace Ostra {

// A chest that the week's points have opened.
struct RandomTaskActiveVO {
  static constexpr int32_t STATE_NONE = 1, STATE_ALREADY_RECEIVE = 2;

  std::string ListID;  // its row in Random_task_reward
  int32_t state = STATE_NONE;
};

// The board of bounty tasks. It counts what the player does here; of the rest the server tells.
class RandomTaskData : public Singleton<RandomTaskData>, public Bindable {
public:
  RandomTaskData();

  std::vector<std::shared_ptr<RandomTaskVO>> taskVOList;
  std::vector<RandomTaskActiveVO> taskActiveVOList;
  int32_t randomFinishNum = 0;         // tasks that were turned in today
  int32_t renewals = 0;                // other boards that were asked for today
  int64_t lastRefreshActiveTimes = 0;  // when the week of the points began, in ms since 1970
  int32_t RandomTaskActiveNum() const { return randomTaskActiveNum_; }
  void RandomTaskActiveNum(int32_t points);
  Event<> OnUpdateTaskActiveStatus;  // the points have changed, or a chest

  void Init(const Json& city);  // at each login
  void ResetRandomTask(const Json& tasks);

  void count(BountyAction deed, int32_t amount);  // what the player has done

  static bool IsOpen();  // the player has come far enough
  // A building, or the player himself, has another level: the first board may be due. Others cost something.
  void FuncUnLock(const std::string& buildCodename, int32_t curLevel, int32_t preLevel);
  bool CheckRefresh() const;  // another board would bring something
  QDNWDef::DefReq GetRefreshDefReq(int32_t idx) const;
  std::vector<CostLine> NextBoardCost() const;  // nothing: it is free
  bool CheckTaskDailyFinishNum() const;         // enough for today
  static int32_t MostForToday();

  // --- The week's points, and the chests that they open.

  int64_t GetWeekRefreshTime();  // ms until they are gone. When they are due to go, they go
  void ResetRandomTaskActives();
  int32_t CheckTaskActiveReceived(const std::string& listID) const;  // 0: not yet, 1: to be taken, 2: taken
  bool HasReward() const;                                            // a task to turn in, or a chest to open
  void UpdateRandomTaskActive(int32_t activeNum);
  void UpdateRandomTaskActiveStatus(const std::string& listID);

private:
  void handleC2S_Random_Push(const Json& told);
  void handleCollected(std::string group, int32_t amount);
  void ResetDailyTask();

  int32_t randomTaskActiveNum_ = 0;
};

}  // namespace Ostra
