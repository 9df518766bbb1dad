#pragma once

#include <string>

#include "town/BuildingInfo.h"

namespace Ostra {

// The actions of the buttons in the menu over a building.
class BuildingUIBottomButtonIManager {
public:
  // False: no action has this name, or the module doesn't have the screen of the action.
  static bool IsThere(const std::string& name);
  // Hides the menu and moves the selected building back to its place. If an action has this name, runs it.
  static void OnClickBuildingBottomButton(const std::string& name, Ref<BuildingInfo> info);
};

}  // namespace Ostra
