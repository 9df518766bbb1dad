#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

// The script module's data about the climbing tower. BattleFailCount is the number of battles that ended with fewer
// than three stars.
class IHotScriptZivozideThreeArmyData : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectProperty<int32_t> BattleFailCount{this, "BattleFailCount"};
};

}  // namespace Ostra
