#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptUIManager : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectMethod<void()> Init{this, "Init"};
};

}  // namespace Ostra
