#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptZivozideThreeArmyData : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectProperty<int32_t> BattleFailCount{this, "BattleFailCount"};
};

}  // namespace Ostra
