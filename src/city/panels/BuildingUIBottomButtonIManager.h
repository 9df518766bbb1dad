#pragma once

#include <string>

#include "town/BuildingInfo.h"

namespace Ostra {

// The actions of the buttons in the menu over a building.
class BuildingUIBottomButtonIManager {
public:
  // Returns whether an action has this name and the script module has the screen of the action.
  static bool IsThere(const std::string& name);
  // Hides the menu and moves the selected building back to its place. If an action has this name, runs it.
  static void OnClickBuildingBottomButton(const std::string& name, Ref<BuildingInfo> info);
};

}  // namespace Ostra
