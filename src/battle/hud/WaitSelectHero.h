#pragma once

#include "abilities/Unit.h"

namespace Ostra {

// For a skill that takes somebody. While it waits the cards make room for whoever stands behind them, and whom the
// finger touches is chosen.
class WaitSelectHero : public Component {
public:
  Ref<GameLib::KvUnit::Unit> SelectHeroBaseObj;  // the last whom it touched

  void Init();
  void UseSkill();                        // it waits no more
  Ref<GameLib::KvUnit::Unit> CheckRay();  // who is under the finger; none: nobody

private:
  bool isInit = false;
};

}  // namespace Ostra
