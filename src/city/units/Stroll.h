#pragma once

#include "units/UnitPart.h"

namespace Ostra {

class UnitWalk;

// The AI of an idle unit: it walks around near its building. Without a building it walks through the whole city.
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
