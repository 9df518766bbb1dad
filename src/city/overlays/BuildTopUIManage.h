#pragma once

#include "buildings/BuildingData.h"
#include "core/Singletons.h"
#include "town/BuildingInfo.h"

namespace Ostra {

class Panel_BuildTopInfo;

// Once a second, what every building of the player's city wants or does: see the table of groups in the .cpp. Work
// whose time is over ends here, too.
class BuildTopUIManage : public SingleTon<BuildTopUIManage> {
public:
  void RefreshBuildTopState();

  void onStart() override;
  void onDestroyed() override;

private:
  Routine run();
  bool checkBuildState(Ref<BuildingInfo> building, Panel_BuildTopInfo& bubble);  // whether somebody works there
};

}  // namespace Ostra
