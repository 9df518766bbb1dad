#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

// The module's part of each login.
class IHotScriptGameDataManager : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotMethod<void()> Init{this, "Init"};
  HotMethod<Routine(Json)> InitPlayerActivityData{this, "InitPlayerActivityData"};
  // The login goes on when the module calls back. One that lacks this method never does: ask HasInitFromCityJson first.
  HotMethod<Routine(Json, Callback<>)> InitFromCityJson{this, "InitFromCityJson"};
  bool HasInitFromCityJson() const { return bool(instance().domain().method(instance(), "InitFromCityJson", 2)); }
  HotMethod<void(int64_t)> LoadLocalData{this, "LoadLocalData"};
};

}  // namespace Ostra
