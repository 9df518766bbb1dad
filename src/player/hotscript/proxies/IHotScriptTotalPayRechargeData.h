#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptTotalPayRechargeData : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotProperty<int32_t> CurRechargeValue{this, "CurRechargeValue"};
  HotProperty<int32_t> CurRechargeValueEvery{this, "CurRechargeValueEvery"};
  HotProperty<int32_t> CurRechargeValueDays{this, "CurRechargeValueDays"};
  HotProperty<int32_t> CurPayValue{this, "CurPayValue"};
  HotMethod<void()> DoAct{this, "DoAct"};
};

}  // namespace Ostra
