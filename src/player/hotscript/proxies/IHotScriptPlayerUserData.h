#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptPlayerUserData : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectProperty<int64_t> UserID{this, "UserID"};
  ScriptObjectProperty<bool> IsBand{this, "IsBand"};
  ScriptObjectMethod<void(std::string)> LoadFastRegResponse{this, "LoadFastRegResponse"};
};

}  // namespace Ostra
