#pragma once

#include <string>

#include "town/BuildingInfo.h"

namespace Ostra {

// The actions of the buttons in the menu over a building.
class BuildingUIBottomButtonIManager {
public:
  static bool IsThere(const std::string& name);  // false: the name is unknown, or the module doesn't have the screen
  // Hides the menu and moves the selected building back to its place. Then runs the action, if the name is known.
  static void OnClickBuildingBottomButton(const std::string& name, Ref<BuildingInfo> info);
};

}  // namespace Ostra
