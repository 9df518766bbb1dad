#pragma once

#include "objects/Component.h"

namespace Ostra {

// The bubble over a building, which shows a status or offers an action such as collecting gold. Panel_BuildTopInfo
// implements it.
class BuildingBubble : public Component {
public:
  // Runs the bubble's action for a tap on the building, such as collecting gold. If there is none, returns false.
  virtual bool DoClickEvent() = 0;
  virtual void SetForcibleClose(bool state) = 0;  // true: hides the bubble, because the building is selected
  virtual void RefreshEmppty() = 0;               // hides the bubble and removes its action
};

}  // namespace Ostra
