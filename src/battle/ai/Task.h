#pragma once

#include "fighters/Fighter.h"

namespace Ostra::GameBattle {

enum class TaskStatus : int32_t { Inactive, Failure, Success, Running };

// A condition or an action in a behaviour tree. All fighters with the same tree share it, so it keeps the state of a
// fighter in FighterAI::kept. Trees name it by its class.
class Task {
public:
  virtual ~Task() = default;
  virtual void OnStart(Fighter& fighter) const {}
  virtual TaskStatus OnUpdate(Fighter& fighter) const { return TaskStatus::Success; }  // called at each run of the AI
  virtual void OnEnd(Fighter& fighter) const {}  // when the leaf has ended or is interrupted
};

}  // namespace Ostra::GameBattle
