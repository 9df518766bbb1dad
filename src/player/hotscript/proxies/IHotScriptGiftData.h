#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptGiftData : public HotProxy {
public:
  using HotProxy::HotProxy;
  // Receives the kind of gift, such as 1 for the gift of the first purchase.
  ScriptObjectMethod<bool(int32_t)> HasData{this, "HasData"};
};

}  // namespace Ostra
