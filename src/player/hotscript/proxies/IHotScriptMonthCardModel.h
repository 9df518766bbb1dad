#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptMonthCardModel : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotProperty<std::vector<std::string>> ChargeListID{this, "ChargeListID"};
  HotMethod<void()> Check_MonthCardRedHint{this, "Check_MonthCardRedHint"};
  HotMethod<bool(std::string)> IsMonthCardContains{this, "IsMonthCardContains"};
  HotMethod<void(std::string, int64_t)> SetMonthCardExpire{this, "SetMonthCardExpire"};
  // Receives the id of the card, whether its reward was taken, and the time at which it expires.
  HotMethod<void(std::string, bool, int64_t)> AddMonthCard{this, "AddMonthCard"};
  HotMethod<int32_t()> MonthCardLength{this, "MonthCardLength"};
  HotProperty<bool> IsRefresh{this, "IsRefresh"};
};

}  // namespace Ostra
