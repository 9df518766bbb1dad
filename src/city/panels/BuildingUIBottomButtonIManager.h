#pragma once

#include <string>

#include "town/BuildingInfo.h"

namespace Ostra {

// What the buttons of the menu over a building do.
class BuildingUIBottomButtonIManager {
public:
  // Hides the menu and puts the selected building back first. A name that isn't known does nothing more.
  static bool IsThere(const std::string& name);  // else nothing would happen
  static void OnClickBuildingBottomButton(const std::string& name, Ref<BuildingInfo> info);
};

}  // namespace Ostra
