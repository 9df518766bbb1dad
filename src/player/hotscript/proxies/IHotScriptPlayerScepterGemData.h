#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptPlayerScepterGemData : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotMethod<void(std::string, int32_t)> AddModel{this, "AddModel"};
  HotMethod<void(std::string, int32_t)> RemoveModel{this, "RemoveModel"};
};

}  // namespace Ostra
