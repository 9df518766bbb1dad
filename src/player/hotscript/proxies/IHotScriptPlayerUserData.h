#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptPlayerUserData : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotProperty<int64_t> UserID{this, "UserID"};
  HotProperty<bool> IsBand{this, "IsBand"};
  HotMethod<void(std::string)> LoadFastRegResponse{this, "LoadFastRegResponse"};
};

}  // namespace Ostra
