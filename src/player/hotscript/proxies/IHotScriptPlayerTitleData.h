#pragma once

#include "interpreter/HotProxy.h"
#include "world/FrameClock.h"

namespace Ostra {

class IHotScriptPlayerTitleData : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectMethod<bool(std::string)> ContainsKey{this, "ContainsKey"};
  ScriptObjectMethod<void(std::string, WallTime)> UpdateData{this, "UpdateData"};
  ScriptObjectMethod<void(std::string, WallTime)> Add{this, "Add"};
};

}  // namespace Ostra
