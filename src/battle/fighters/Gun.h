#pragma once

#include "fighters/FighterPart.h"

namespace Ostra {
class PaoTaAutoRotate;
}

namespace Ostra::GameBattle {

// The gun that turns on a tower. While nobody is in reach it looks around by itself.
class Gun : public FighterPart {
public:
  void onCreated() override;
  void onUpdate() override;
  void OnPaoTaRotate() override;
  void OnAttackEnter() override;
  void SetPaoTaRate(float turn, float tilt);  // as it was recorded

private:
  Ref<PaoTaAutoRotate> gun_;
};

}  // namespace Ostra::GameBattle
