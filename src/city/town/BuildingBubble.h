#pragma once

#include "objects/Component.h"

namespace Ostra {

// The bubble over a building, as far as the town uses it. It offers an action, such as collecting gold.
class BuildingBubble : public Component {
public:
  // Does the action of the bubble after a tap on the building. Returns false if there is none.
  virtual bool DoClickEvent() = 0;
  virtual void SetForcibleClose(bool state) = 0;  // hides the bubble while the building is selected
  virtual void RefreshEmppty() = 0;
};

}  // namespace Ostra
