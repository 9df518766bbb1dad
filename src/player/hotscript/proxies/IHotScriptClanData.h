#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptClanData : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectProperty<bool> HasMyClan{this, "HasMyClan"};
  ScriptObjectProperty<bool> IsClanLogin{
      this, "IsClanLogin"};  // true: returning home opens the clan's scene, not the city
  ScriptObjectMethod<bool()> IsHaveClan{this, "IsHaveClan"};
  ScriptObjectMethod<void(std::string)> SetMyClanMemInfoName{this, "SetMyClanMemInfoName"};
};

}  // namespace Ostra
