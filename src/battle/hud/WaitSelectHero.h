#pragma once

#include <functional>

#include "abilities/Unit.h"

namespace Ostra {

// Finds the unit that the player touches, for skills that hit a single unit. While the player chooses the unit, the
// hero cards are hidden, so that units behind them can be touched.
class WaitSelectHero : public Component {
public:
  Ref<GameLib::KvUnit::Unit> SelectHeroBaseObj;  // the unit that was touched last

  void Init();
  void UseSkill();  // call it when the aiming has ended; shows the hero cards again
  // Returns the nearest suitable unit under the finger, or null.
  Ref<GameLib::KvUnit::Unit> CheckRay(const std::function<bool(const GameLib::KvUnit::Unit&)>& isSuitable);

private:
  bool isInit = false;
};

}  // namespace Ostra
