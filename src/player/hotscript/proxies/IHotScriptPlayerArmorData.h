#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptPlayerArmorData : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotMethod<int32_t()> CountPieces{this, "CountPieces"};
  HotMethod<void(int64_t)> RemoveArmorModel{this, "RemoveArmorModel"};
  HotMethod<void(int64_t, std::string, int32_t, int32_t, int32_t, int32_t)> AddArmorModel{this, "AddArmorModel"};
};

}  // namespace Ostra
