#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptMonthCardModel : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectProperty<std::vector<std::string>> ChargeListID{this, "ChargeListID"};
  ScriptObjectMethod<void()> Check_MonthCardRedHint{this, "Check_MonthCardRedHint"};
  ScriptObjectMethod<bool(std::string)> IsMonthCardContains{this, "IsMonthCardContains"};
  ScriptObjectMethod<void(std::string, int64_t)> SetMonthCardExpire{this, "SetMonthCardExpire"};
  // Receives the id of the card, whether its reward was taken, and the time at which it expires.
  ScriptObjectMethod<void(std::string, bool, int64_t)> AddMonthCard{this, "AddMonthCard"};
  ScriptObjectMethod<int32_t()> MonthCardLength{this, "MonthCardLength"};
  ScriptObjectProperty<bool> IsRefresh{this, "IsRefresh"};
};

}  // namespace Ostra
