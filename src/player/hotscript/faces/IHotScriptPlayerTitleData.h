#pragma once

#include "interpreter/HotFace.h"
#include "world/Clock.h"

namespace Ostra {

class IHotScriptPlayerTitleData : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<bool(std::string)> ContainsKey{this, "ContainsKey"};
  HotMethod<void(std::string, WallTime)> UpdateData{this, "UpdateData"};
  HotMethod<void(std::string, WallTime)> Add{this, "Add"};
};

}  // namespace Ostra
