#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

class IHotScriptTotalPayRechargeData : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<int32_t> CurRechargeValue{this, "CurRechargeValue"};
  HotProperty<int32_t> CurRechargeValueEvery{this, "CurRechargeValueEvery"};
  HotProperty<int32_t> CurRechargeValueDays{this, "CurRechargeValueDays"};
  HotProperty<int32_t> CurPayValue{this, "CurPayValue"};
  HotMethod<void()> DoAct{this, "DoAct"};
};

}  // namespace Ostra
