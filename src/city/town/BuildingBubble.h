#pragma once

#include "objects/Component.h"

namespace Ostra {

// The bubble over a building, which offers an action such as collecting gold. Panel_BuildTopInfo implements it.
class BuildingBubble : public Component {
public:
  // Runs the action of the bubble after a tap on the building. If the bubble has no action, returns false.
  virtual bool DoClickEvent() = 0;
  virtual void SetForcibleClose(bool state) = 0;  // hides the bubble while the building is selected
  virtual void RefreshEmppty() = 0;               // hides the bubble and removes its action
};

}  // namespace Ostra
