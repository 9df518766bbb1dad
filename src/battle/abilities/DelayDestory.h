#pragma once

#include "objects/Component.h"

namespace Ostra::GameLib::KvUnit {

// Returns its object to the pool after a delay.
class DelayDestory : public Component {
public:
  void Run(float time);  // seconds; ignored if a delay is already running or the object is inactive

private:
  Routine returnToPool(float time);
  RoutineHandle returning_;
};

}  // namespace Ostra::GameLib::KvUnit
