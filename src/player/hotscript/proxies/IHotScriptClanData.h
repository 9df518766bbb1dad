#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptClanData : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotProperty<bool> HasMyClan{this, "HasMyClan"};
  HotProperty<bool> IsClanLogin{this, "IsClanLogin"};  // true: returning home opens the clan's scene, not the city
  HotMethod<bool()> IsHaveClan{this, "IsHaveClan"};
  HotMethod<void(std::string)> SetMyClanMemInfoName{this, "SetMyClanMemInfoName"};
};

}  // namespace Ostra
