#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptServerMessageManager : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectMethod<void()> Init{this, "Init"};
};

}  // namespace Ostra
