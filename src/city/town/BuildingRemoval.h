#pragma once

#include <memory>
#include <string>
#include <vector>

#include "town/BuildingInfo.h"

namespace Ostra {

// Removes things from the city permanently, such as obstacles, sold decorations and the ruin of the gate.
class BuildingRemoval {
public:
  static bool HasNoRemoveBaseRequirement(const BuildingData& obstacle);
  // Returns the obstacle that the player should clear next; null: there is none.
  static std::shared_ptr<BuildingData> GetCouldUseObstacles();
  // Asks the player whether to clear this obstacle. If others must be cleared first, shows their names instead.
  static void StartRemoveBuild(Ref<BuildingInfo> info);
  static void StartSellDecorate(Ref<BuildingInfo> info);
  // Asks the player whether to replace the ruin by a gate. If a requirement isn't met, shows that instead.
  static void StartRepairGateRuin(Ref<BuildingInfo> ruin);

private:
  // Returns the names of the obstacles that must be cleared before this one.
  static std::vector<std::string> blockersOf(const BuildingData& obstacle);
  static void showRemoveDialog(const BuildingInfo& obstacle);
  static void updateRemoveDialog();
  static void askForRoomForLoot();
  static void removeObstacle(bool yes);
  static void shrinkAndRemove(Ref<BuildingInfo> info, Callback<> whenGone);
  static void replaceGateRuin(Ref<BuildingInfo> ruin);
};

}  // namespace Ostra
