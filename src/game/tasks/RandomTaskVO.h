#pragma once

#include <cstdint>
#include <string>

#include "rules/Bounties.h"
#include "values/Event.h"
#include "values/Json.h"
#include "world/Global.h"

namespace Ostra {

// A bounty task: what it asks for, how far the player is, and what he gets.
class RandomTaskVO {
public:
  static constexpr int32_t STATE_NONE = BountyOffered;  // nobody has taken it
  static constexpr int32_t STATE_DOINT = BountyInHand;  // the player is at it
  static constexpr int32_t STATE_FINISH = BountyDone;   // he may turn it in
  static constexpr int32_t STATE_FAIL = BountyFailed;   // its time is over

  static Global<Event<>> OnTaskStateChange;  // of any task, or there is another board

  RandomTaskVO() = default;
  explicit RandomTaskVO(const Json& task);  // as the server tells it

  std::string tempId;     // its row in Random_task
  int32_t num = 0;        // done so far
  int64_t startTime = 0;  // when it was taken, in ms since 1970 on the server's clock; 0: it wasn't

  // Of its row. Without one they stay empty, and nothing counts for it.
  std::string name, desc, icon, topIcon, statusIcon;
  std::string needReq, getReq;  // rows of req: what is handed in, and what it brings
  int32_t quality = 0, showType = 0;
  int32_t action = 0;            // a BountyAction
  int32_t pointNum = 0;          // how many are asked for
  int32_t weekTaskPointNum = 0;  // points for the chests of the week
  int64_t limitTime = 0;         // in ms; 0: it has no limit

  int32_t State() const { return state_; }
  void State(int32_t state);
  bool CheckTaskStatus(int32_t status) const { return state_ == status; }
  bool CheckIsDonateTask() const;  // the player hands something in

  void AddNum(int32_t value);
  bool CheckTaskTime();   // is it over? Then the task has failed
  int64_t GetTaskTime();  // ms that are left, or that there will be

private:
  void fill();

  int32_t state_ = STATE_NONE;
};

}  // namespace Ostra
