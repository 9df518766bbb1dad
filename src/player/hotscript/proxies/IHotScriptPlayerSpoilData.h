#pragma once

#include "interpreter/HotProxy.h"
#include "world/FrameClock.h"

namespace Ostra {

struct BuildingBuffData;

class IHotScriptPlayerSpoilData : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectProperty<int32_t> Length{this, "Length"};
  ScriptObjectProperty<int32_t> JitanExtraSlot{this, "JitanExtraSlot"};
  ScriptObjectMethod<void(std::shared_ptr<BuildingBuffData>)> RefreshTimeByBuff{this, "RefreshTimeByBuff"};
  // Changes the argument to the state of the bubble above the altar: 0 while a chest is being opened, 2 when it is
  // open. If the altar is empty, the argument doesn't change.
  ScriptObjectMethod<void(int32_t&)> SetPanelState{this, "SetPanelState"};
  ScriptObjectProperty<bool> IsInit{this, "IsInit"};
  // Raises the argument to the seconds until the chest on the altar is open. If the altar is empty, it doesn't change.
  ScriptObjectMethod<void(int32_t&)> SetSum{this, "SetSum"};
  ScriptObjectMethod<void(int64_t, std::string, WallTime, bool, std::string)> AddSpoilData{this, "AddSpoilData"};
  ScriptObjectMethod<void(int64_t, std::string)> RemoveSpoilData{this, "RemoveSpoilData"};
  ScriptObjectProperty<int32_t> GetCurNormalSlot{this, "GetCurNormalSlot"};
};

}  // namespace Ostra
