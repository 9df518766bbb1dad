#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

class IHotScriptExploreMessageHandle : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<void(std::string, std::string)> SendOnC2S_Explore_Event_Start{this, "SendOnC2S_Explore_Event_Start"};
};

}  // namespace Ostra
