#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

// The functions of the script module that load the player's data. Init is called at each login, and InitFromCityJson
// for each loaded city, also on a visit. The others are only called for the player's own city.
class IHotScriptGameDataManager : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectMethod<void()> Init{this, "Init"};
  ScriptObjectMethod<Routine(Json)> InitPlayerActivityData{this, "InitPlayerActivityData"};
  // The login continues when the module calls the callback. If the module doesn't have this method, the callback is
  // never called, so check HasInitFromCityJson first.
  ScriptObjectMethod<Routine(Json, Callback<>)> InitFromCityJson{this, "InitFromCityJson"};
  bool HasInitFromCityJson() const { return bool(instance().domain().method(instance(), "InitFromCityJson", 2)); }
  ScriptObjectMethod<void(int64_t)> LoadLocalData{this, "LoadLocalData"};
};

}  // namespace Ostra
