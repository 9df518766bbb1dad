#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptPlayerExploreData : public HotProxy {
public:
  using HotProxy::HotProxy;
  // Receives the code name of a building and its new level, or an empty text and the player's new level.
  ScriptObjectMethod<void(std::string, int32_t)> CheckExploreNewStage{this, "CheckExploreNewStage"};
};

}  // namespace Ostra
