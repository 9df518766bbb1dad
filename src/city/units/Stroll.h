#pragma once

#include "units/UnitPart.h"

namespace Ostra {

class UnitWalk;

// The AI of an idle unit. The unit walks around near its building. If it has no building, it stays near the place where
// it started.
class Stroll : public UnitPart {
public:
  void onUpdate() override;
  void StartAI(bool isStart) override { isActive_ = isStart; }

private:
  bool isVillager() const;
  bool chooseGoal(UnitWalk& walk);

  bool isActive_ = false, wasWalking_ = false;
  float pause_ = 0;  // seconds until the unit walks on
  vec2 home_{-1};    // start position, the home of a unit without a building; x -1: not set yet
};

}  // namespace Ostra
