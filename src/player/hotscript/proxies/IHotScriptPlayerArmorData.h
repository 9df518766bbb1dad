#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptPlayerArmorData : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectMethod<int32_t()> CountPieces{this, "CountPieces"};
  ScriptObjectMethod<void(int64_t)> RemoveArmorModel{this, "RemoveArmorModel"};
  ScriptObjectMethod<void(int64_t, std::string, int32_t, int32_t, int32_t, int32_t)> AddArmorModel{
      this, "AddArmorModel"};
};

}  // namespace Ostra
