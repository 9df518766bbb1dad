#pragma once

#include "interpreter/HotProxy.h"
#include "world/FrameClock.h"

namespace Ostra {

class IHotScriptPlayerTitleData : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotMethod<bool(std::string)> ContainsKey{this, "ContainsKey"};
  HotMethod<void(std::string, WallTime)> UpdateData{this, "UpdateData"};
  HotMethod<void(std::string, WallTime)> Add{this, "Add"};
};

}  // namespace Ostra
