#pragma once

#include "fighters/Fighter.h"

namespace Ostra::GameBattle {

enum class TaskStatus : int32_t { Inactive, Failure, Success, Running };

// A condition or an action in a behaviour tree. All fighters with the same tree share this object. So the state of a
// single fighter is stored in FighterAI::leafState.
class BehaviorTreeTask {
public:
  virtual ~BehaviorTreeTask() = default;
  virtual void OnStart(Fighter& fighter) const {}
  // Called each time the tree runs, while the task is running. The condition of a `While` is also called while another
  // branch of the `While` is running, without OnStart.
  virtual TaskStatus OnUpdate(Fighter& fighter) const { return TaskStatus::Success; }
  virtual void OnEnd(Fighter& fighter) const {}  // called when the task has ended or was interrupted
};

}  // namespace Ostra::GameBattle
