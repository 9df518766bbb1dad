#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

class IHotScriptZivozideThreeArmyData : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<int32_t> BattleFailCount{this, "BattleFailCount"};
};

}  // namespace Ostra
