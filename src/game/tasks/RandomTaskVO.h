#pragma once

#include <cstdint>
#include <string>

#include "rules/Bounties.h"
#include "values/Json.h"
#include "world/Event.h"
#include "world/Global.h"

namespace Ostra {

// A bounty task, with its goal, its progress and its reward.
class RandomTaskVO {
public:
  static constexpr int32_t STATE_NONE = BountyOffered;    // not accepted yet
  static constexpr int32_t STATE_DOINT = BountyAccepted;  // accepted
  static constexpr int32_t STATE_FINISH = BountyDone;     // done; the task can be turned in
  static constexpr int32_t STATE_FAIL = BountyFailed;     // the time has run out

  static Global<Event<>> OnTaskStateChange;  // raised for each new state of a task, and for a new board

  RandomTaskVO() = default;
  explicit RandomTaskVO(const Json& task);  // from the server's JSON

  std::string tempId;     // id of the task's row in the table Random_task
  int32_t num = 0;        // progress
  int64_t startTime = 0;  // when the task was accepted, in ms since 1970 on the server's clock; 0: not accepted

  // Values of the task's row in the table Random_task. If the row is missing, they stay empty, and the task makes no
  // progress.
  std::string name, desc, icon, topIcon, statusIcon;
  std::string needReq, getReq;  // ids in the table req: the goods that the player must hand in, and the reward
  int32_t quality = 0, showType = 0;
  int32_t action = 0;            // a BountyAction
  int32_t pointNum = 0;          // value of `num` at which the task is done
  int32_t weekTaskPointNum = 0;  // points for the week that the player gets for turning in the task
  int64_t limitTime = 0;         // time to complete the task, in ms; 0: no limit

  int32_t State() const { return state_; }
  void State(int32_t state);
  bool CheckTaskStatus(int32_t status) const { return state_ == status; }
  bool CheckIsDonateTask() const;  // true: the player hands in gold or food

  void AddNum(int32_t value);
  bool CheckTaskTime();  // Only for accepted tasks. If the time is over, fails the task and returns true.
  // Returns the remaining time in ms. If the task isn't accepted, returns its time limit. If the time is over, fails
  // the task and returns a negative number. For an accepted task without a limit, the number has no meaning.
  int64_t GetTaskTime();

private:
  void fill();

  int32_t state_ = STATE_NONE;
};

}  // namespace Ostra
