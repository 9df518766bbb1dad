#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptPlayerExploreData : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotMethod<void(std::string, int32_t)> CheckExploreNewStage{this, "CheckExploreNewStage"};  // a building's new level
};

}  // namespace Ostra
