#pragma once

#include "abilities/Unit.h"

namespace Ostra {

// Finds the unit that the player touches, for skills that hit a single unit. While the player chooses the unit, the
// hero cards are hidden, so that units behind them can be touched.
class WaitSelectHero : public Component {
public:
  Ref<GameLib::KvUnit::Unit> SelectHeroBaseObj;  // the unit that was touched last

  void Init();
  void UseSkill();                        // call it when the aiming has ended; shows the hero cards again
  Ref<GameLib::KvUnit::Unit> CheckRay();  // returns the unit under the finger, or null

private:
  bool isInit = false;
};

}  // namespace Ostra
