#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

class IHotScriptPlayerExploreData : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<void(std::string, int32_t)> CheckExploreNewStage{this, "CheckExploreNewStage"};  // a building's new level
};

}  // namespace Ostra
