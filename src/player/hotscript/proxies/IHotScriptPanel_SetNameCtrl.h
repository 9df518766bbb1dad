#pragma once

#include "hotscript/ManagerProxies.h"
#include "hotscript/proxies/IHotScriptPanel_SetNameCtrl.h"

namespace Ostra {

class IHotScriptPanel_SetNameCtrl : public HotUICtrl {
public:
  using HotUICtrl::HotUICtrl;
  HotMethod<void(bool)> SetLoginBack{this, "SetLoginBack"};
  HotMethod<std::string()> GetRandomName{this, "GetRandomName"};
};

}  // namespace Ostra
