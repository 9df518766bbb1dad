#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptTotalPayRechargeData : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectProperty<int32_t> CurRechargeValue{this, "CurRechargeValue"};
  ScriptObjectProperty<int32_t> CurRechargeValueEvery{this, "CurRechargeValueEvery"};
  ScriptObjectProperty<int32_t> CurRechargeValueDays{this, "CurRechargeValueDays"};
  ScriptObjectProperty<int32_t> CurPayValue{this, "CurPayValue"};
  ScriptObjectMethod<void()> DoAct{this, "DoAct"};
};

}  // namespace Ostra
