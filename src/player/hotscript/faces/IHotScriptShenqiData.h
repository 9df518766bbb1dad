#pragma once

#include "interpreter/HotFace.h"

namespace Ostra {

class BuildingData;

class IHotScriptShenqiData : public HotFace {
public:
  using HotFace::HotFace;
  HotProperty<std::string> ShenqiID{this, "ShenqiID"};
  HotEvent<> OnUpdate{this, "OnUpdate"};
  HotMethod<void(std::shared_ptr<BuildingData>)> Load{this, "Load"};  // none when the city has no such building
};

}  // namespace Ostra
