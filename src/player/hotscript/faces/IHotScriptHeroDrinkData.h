#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

class IHotScriptHeroDrinkData : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<void(Json, Json)> InitData{this, "InitData"};  // a training ground's "herosDrink", its "drinkFreeTime"
};

}  // namespace Ostra
