#pragma once

#include "buildings/BuildingData.h"
#include "core/Singletons.h"
#include "town/BuildingInfo.h"

namespace Ostra {

class Panel_BuildTopInfo;

// Updates the bubbles over the buildings of the player's city once a second. The table `kGroups` in
// BuildTopUIManage.cpp defines the bubble of each kind of building. It doesn't apply to buildings under construction or
// to buildings that produce resources. This class also completes construction and upgrades at the end of their time.
class BuildTopUIManage : public SingleTon<BuildTopUIManage> {
public:
  void RefreshBuildTopState();

  void onStart() override;
  void onDestroyed() override;

private:
  Routine run();
  // Returns whether the building is being built or upgraded. If the time for this work is over, completes the work.
  bool checkBuildState(Ref<BuildingInfo> building, Panel_BuildTopInfo& bubble);
};

}  // namespace Ostra
