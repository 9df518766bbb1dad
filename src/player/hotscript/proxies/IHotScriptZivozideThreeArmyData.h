#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptZivozideThreeArmyData : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotProperty<int32_t> BattleFailCount{this, "BattleFailCount"};
};

}  // namespace Ostra
