#pragma once

#include "fighters/FighterPart.h"

namespace Ostra {
class PaoTaAutoRotate;
}

namespace Ostra::GameBattle {

// Turns the gun of a tower to its target. Without a target, the gun looks around.
class Gun : public FighterPart {
public:
  void onCreated() override;
  void onUpdate() override;
  void OnPaoTaRotate() override;
  void OnPaoTaXunLuo() override;
  void OnAttackEnter() override;
  void SetPaoTaRate(float turn, float tilt);  // degrees; a replay passes the recorded angles

private:
  Ref<PaoTaAutoRotate> gun_;
};

}  // namespace Ostra::GameBattle
