#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

struct Feat_levelTableItem;

class IHotScriptPlayerFeatData : public HotProxy {
public:
  using HotProxy::HotProxy;
  // Receives the next official rank. True: the player meets its requirements.
  ScriptObjectMethod<bool(std::shared_ptr<Feat_levelTableItem>)> IsAllReady{this, "IsAllReady"};
};

}  // namespace Ostra
