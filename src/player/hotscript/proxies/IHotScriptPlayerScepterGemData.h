#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptPlayerScepterGemData : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectMethod<void(std::string, int32_t)> AddModel{this, "AddModel"};
  ScriptObjectMethod<void(std::string, int32_t)> RemoveModel{this, "RemoveModel"};
};

}  // namespace Ostra
