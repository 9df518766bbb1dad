#pragma once

#include "hotscript/ManagerProxies.h"
#include "hotscript/proxies/IHotScriptPanel_SetNameCtrl.h"

namespace Ostra {

class IHotScriptPanel_SetNameCtrl : public HotUICtrl {
public:
  using HotUICtrl::HotUICtrl;
  ScriptObjectMethod<void(bool)> SetLoginBack{this, "SetLoginBack"};
  ScriptObjectMethod<std::string()> GetRandomName{this, "GetRandomName"};
};

}  // namespace Ostra
