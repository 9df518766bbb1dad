#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptGiftData : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotMethod<bool(int32_t)> HasData{this, "HasData"};  // 1: the gift of the first purchase
};

}  // namespace Ostra
