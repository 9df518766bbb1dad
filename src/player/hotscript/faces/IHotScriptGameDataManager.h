#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

// The module's part of each login.
class IHotScriptGameDataManager : public HotFace {
public:
  using HotFace::HotFace;
  HotMethod<void()> Init{this, "Init"};
  HotMethod<Routine(Json)> InitPlayerActivityData{this, "InitPlayerActivityData"};
  // The login goes on when the module calls back. One that lacks this method never does: ask HasInitFromCityJson first.
  HotMethod<Routine(Json, Callback<>)> InitFromCityJson{this, "InitFromCityJson"};
  bool HasInitFromCityJson() const { return bool(instance().domain().method(instance(), "InitFromCityJson", 2)); }
  HotMethod<void(int64_t)> LoadLocalData{this, "LoadLocalData"};
};

}  // namespace Ostra
