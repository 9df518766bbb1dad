#pragma once

#include "objects/Component.h"

namespace Ostra::GameLib::KvUnit {

// Brings its object back to its pool after a while.
class DelayDestory : public Component {
public:
  void Run(float time);  // unless it is on its way there already

private:
  Routine goBack(float time);
  RoutineHandle going_;
};

}  // namespace Ostra::GameLib::KvUnit
