#pragma once

#include <memory>
#include <string>
#include <vector>

#include "town/BuildingInfo.h"

namespace Ostra {

// What leaves the city for good: obstacles that are cleared, decorations that are sold, and the ruin where the gate is
// to stand.
class BuildingRemoval {
public:
  static bool HasNoRemoveBaseRequirement(const BuildingData& obstacle);
  static std::shared_ptr<BuildingData> GetCouldUseObstacles();  // the one to clear next; none: there is none
  static void StartRemoveBuild(Ref<BuildingInfo> info);         // of an obstacle
  static void StartSellDecorate(Ref<BuildingInfo> info);
  static void StartRepairGateRuin(Ref<BuildingInfo> ruin);  // a gate takes its place

private:
  static std::vector<std::string> blockersOf(const BuildingData& obstacle);  // their names
  static void showRemoveDialog(const BuildingInfo& obstacle);
  static void renewRemoveDialog();
  static void askForRoomForLoot();
  static void removeObstacle(bool yes);
  static void shrinkAway(Ref<BuildingInfo> info, Callback<> whenGone);
  static void replaceGateRuin(Ref<BuildingInfo> ruin);
};

}  // namespace Ostra
