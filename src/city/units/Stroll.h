#pragma once

#include "units/UnitPart.h"

namespace Ostra {

class UnitWalk;

// The mind of who has nothing to do: he walks about near his building, or in the whole city.
class Stroll : public UnitPart {
public:
  void onUpdate() override;
  void StartAI(bool isStart) override { isOn_ = isStart; }

private:
  bool isVillager() const;
  bool chooseGoal(UnitWalk& walk);

  bool isOn_ = false, wasWalking_ = false;
  float pause_ = 0;  // seconds
  vec2 home_{-1};    // without a building
};

}  // namespace Ostra
