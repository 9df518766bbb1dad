#pragma once

#include <memory>
#include <string>
#include <vector>

#include "town/BuildingInfo.h"

namespace Ostra {

// Removes things from the city for good, such as obstacles, decorations that are sold, and the ruin of the gate.
class BuildingRemoval {
public:
  static bool HasNoRemoveBaseRequirement(const BuildingData& obstacle);
  static std::shared_ptr<BuildingData> GetCouldUseObstacles();  // the obstacle to clear next; null: none
  static void StartRemoveBuild(Ref<BuildingInfo> info);         // for obstacles
  static void StartSellDecorate(Ref<BuildingInfo> info);
  static void StartRepairGateRuin(Ref<BuildingInfo> ruin);  // replaces the ruin by a gate

private:
  // Names of the obstacles that must be cleared first.
  static std::vector<std::string> blockersOf(const BuildingData& obstacle);
  static void showRemoveDialog(const BuildingInfo& obstacle);
  static void renewRemoveDialog();
  static void askForRoomForLoot();
  static void removeObstacle(bool yes);
  static void shrinkAway(Ref<BuildingInfo> info, Callback<> whenGone);
  static void replaceGateRuin(Ref<BuildingInfo> ruin);
};

}  // namespace Ostra
