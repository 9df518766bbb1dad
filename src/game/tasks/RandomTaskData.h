#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "rules/Bounties.h"
#include "tasks/RandomTaskVO.h"
#include "viewmodels/Offer.h"

namespace Ostra {

// A chest that the player's points of this week have unlocked.
struct RandomTaskActiveVO {
  static constexpr int32_t STATE_NONE = 1, STATE_ALREADY_RECEIVE = 2;

  std::string ListID;  // id of the chest's row in the table Random_task_reward
  int32_t state = STATE_NONE;
};

// The board of bounty tasks. The client counts some of the player's actions itself, and the server reports the others.
class RandomTaskData : public Singleton<RandomTaskData>, public CallbackReceiver {
public:
  RandomTaskData();

  std::vector<std::shared_ptr<RandomTaskVO>> taskVOList;
  std::vector<RandomTaskActiveVO> taskActiveVOList;
  int32_t randomFinishNum = 0;         // tasks turned in today
  int32_t renewals = 0;                // new boards requested today
  int64_t lastRefreshActiveTimes = 0;  // start of the week in which the points count, in ms since 1970
  int32_t RandomTaskActiveNum() const { return randomTaskActiveNum_; }
  void RandomTaskActiveNum(int32_t points);
  Event<> OnUpdateTaskActiveStatus;  // the points or the state of a chest have changed

  void Init(const Json& city);  // reads the board from the city's data; called at each login and each return home
  void ResetRandomTask(const Json& tasks);

  void count(BountyAction deed, int32_t amount);  // counts an action of the player for the accepted tasks

  static bool IsOpen();  // true: the player has unlocked the bounty tasks
  // Called when a building or the player reaches a level; for the player, `buildCodename` is empty. If the building
  // unlocks the bounty tasks, requests the first board. Also tells the script module, because the town hall may unlock
  // a new camp.
  void FuncUnLock(const std::string& buildCodename, int32_t curLevel, int32_t preLevel);
  bool CheckRefresh() const;  // true: a new board would replace at least one task, or there is no board yet
  // Returns the price of a new board. `idx`: the price level from rules::boardPrice, 1 to 5.
  QDNWDef::DefReq GetRefreshDefReq(int32_t idx) const;
  std::vector<CostLine> NextBoardCost() const;  // empty: the new board is free
  bool CheckTaskDailyFinishNum() const;         // true: no more tasks can be turned in today
  static int32_t MostForToday();

  // --- The points of the week, and the chests that they open.

  // Returns the ms until the points of the week are reset. If the reset is due, resets them first.
  int64_t GetWeekRefreshTime();
  void ResetRandomTaskActives();
  // State of the chest: 0 locked, 1 can be opened, 2 opened.
  int32_t CheckTaskActiveReceived(const std::string& listID) const;
  bool HasReward() const;  // true: the player can turn in a task or open a chest
  void UpdateRandomTaskActive(int32_t activeNum);
  void UpdateRandomTaskActiveStatus(const std::string& listID);

private:
  void handleC2S_Random_Push(const Json& told);
  void handleCollected(std::string group, int32_t amount);
  void ResetDailyTask();

  int32_t randomTaskActiveNum_ = 0;
};

}  // namespace Ostra
