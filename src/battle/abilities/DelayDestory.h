#pragma once

#include "objects/Component.h"

namespace Ostra::GameLib::KvUnit {

// Returns its object to the pool after a delay.
class DelayDestory : public Component {
public:
  void Run(float time);  // seconds; ignored while a delay runs

private:
  Routine goBack(float time);
  RoutineHandle going_;
};

}  // namespace Ostra::GameLib::KvUnit
