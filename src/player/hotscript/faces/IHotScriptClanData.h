#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

class IHotScriptClanData : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<bool> HasMyClan{this, "HasMyClan"};
  HotProperty<bool> IsClanLogin{this, "IsClanLogin"};  // the clan's scene follows instead of the city
  HotMethod<bool()> IsHaveClan{this, "IsHaveClan"};
  HotMethod<void(std::string)> SetMyClanMemInfoName{this, "SetMyClanMemInfoName"};
};

}  // namespace Ostra
