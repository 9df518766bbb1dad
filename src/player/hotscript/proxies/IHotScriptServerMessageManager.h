#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptServerMessageManager : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotMethod<void()> Init{this, "Init"};
};

}  // namespace Ostra
