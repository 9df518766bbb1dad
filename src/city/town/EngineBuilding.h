#pragma once

#include "town/BuildingInfo.h"

namespace Ostra {

// What a building does by itself, by the kind of scene that it stands in.
class EngineBuilding : public Component {
public:
  void Init();  // once the building is there; one that is still being placed waits for BuildingInfo::Create

  Ref<BuildingInfo> BuildInfo() const { return buildInfo_; }
  bool IsDie() const { return false; }

  void onStart() override;

private:
  Ref<BuildingInfo> buildInfo_;
};

}  // namespace Ostra
