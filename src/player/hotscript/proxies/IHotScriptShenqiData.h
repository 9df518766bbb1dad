#pragma once

#include "interpreter/HotProxy.h"

namespace Ostra {

class BuildingData;

class IHotScriptShenqiData : public HotProxy {
public:
  using HotProxy::HotProxy;
  ScriptObjectProperty<std::string> ShenqiID{this, "ShenqiID"};
  ScriptObjectEvent<> OnUpdate{this, "OnUpdate"};
  // Receives the building that shows the artefact; null: the city has no such building.
  ScriptObjectMethod<void(std::shared_ptr<BuildingData>)> Load{this, "Load"};
};

}  // namespace Ostra
