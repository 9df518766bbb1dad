#pragma once

#include "fighters/Fighter.h"

namespace Ostra::GameBattle {

enum class TaskStatus : int32_t { Inactive, Failure, Success, Running };

// A leaf of a tree: asks its fighter something, or makes him do it. All who think alike share it, so what it has to
// remember of one of them is in his FighterAI. Trees find it by the name of its class.
class Task {
public:
  virtual ~Task() = default;
  virtual void OnStart(Fighter& fighter) const {}
  virtual TaskStatus OnUpdate(Fighter& fighter) const { return TaskStatus::Success; }  // each time that he is asked
  virtual void OnEnd(Fighter& fighter) const {}  // it is over, or he does something else
};

}  // namespace Ostra::GameBattle
