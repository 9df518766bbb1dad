#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

// The functions of the script module that take part in each login.
class IHotScriptGameDataManager : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotMethod<void()> Init{this, "Init"};
  HotMethod<Routine(Json)> InitPlayerActivityData{this, "InitPlayerActivityData"};
  // The login continues when the module calls the callback. If the module doesn't have this method, the callback is
  // never called, so check HasInitFromCityJson first.
  HotMethod<Routine(Json, Callback<>)> InitFromCityJson{this, "InitFromCityJson"};
  bool HasInitFromCityJson() const { return bool(instance().domain().method(instance(), "InitFromCityJson", 2)); }
  HotMethod<void(int64_t)> LoadLocalData{this, "LoadLocalData"};
};

}  // namespace Ostra
