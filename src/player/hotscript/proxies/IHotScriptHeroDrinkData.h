#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class IHotScriptHeroDrinkData : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectMethod<void(Json, Json)> InitData{
      this, "InitData"};  // receives "herosDrink" and "drinkFreeTime" of the tavern
};

}  // namespace Ostra
