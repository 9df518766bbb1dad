#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptExploreMessageHandle : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectMethod<void(std::string, std::string)> SendOnC2S_Explore_Event_Start{
      this, "SendOnC2S_Explore_Event_Start"};
};

}  // namespace Ostra
