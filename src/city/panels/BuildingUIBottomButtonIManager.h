#pragma once

#include <string>

#include "town/BuildingInfo.h"

namespace Ostra {

// The actions of the buttons in the menu over a building.
class BuildingUIBottomButtonIManager {
public:
  // Returns whether the action `name` exists. If the screen of the action is missing, returns false.
  static bool IsThere(const std::string& name);
  // Closes the menu, and runs the action of the tapped button.
  static void OnClickBuildingBottomButton(const std::string& name, Ref<BuildingInfo> info);
};

}  // namespace Ostra
