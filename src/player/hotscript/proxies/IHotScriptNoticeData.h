#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptNoticeData : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectProperty<bool> IsInit{this, "IsInit"};
  ScriptObjectMethod<void(std::string)> LoadNoticeList{
      this, "LoadNoticeList"};  // receives the answer of the notice service
};

}  // namespace Ostra
