#pragma once

#include "interpreter/HotProxy.h"
#include "world/FrameClock.h"

namespace Ostra {

struct BuildingBuffData;

class IHotScriptPlayerSpoilData : public HotProxy {
public:
  using HotProxy::HotProxy;
  HotProperty<int32_t> Length{this, "Length"};
  HotProperty<int32_t> JitanExtraSlot{this, "JitanExtraSlot"};
  HotMethod<void(std::shared_ptr<BuildingBuffData>)> RefreshTimeByBuff{this, "RefreshTimeByBuff"};
  // Changes the argument to the state of the bubble above the altar.
  HotMethod<void(int32_t&)> SetPanelState{this, "SetPanelState"};
  HotProperty<bool> IsInit{this, "IsInit"};
  HotMethod<void(int32_t&)> SetSum{this, "SetSum"};  // changes the argument to the seconds until the chest is open
  HotMethod<void(int64_t, std::string, WallTime, bool, std::string)> AddSpoilData{this, "AddSpoilData"};
  HotMethod<void(int64_t, std::string)> RemoveSpoilData{this, "RemoveSpoilData"};
  HotProperty<int32_t> GetCurNormalSlot{this, "GetCurNormalSlot"};
};

}  // namespace Ostra
