#pragma once

#include "objects/Component.h"

namespace Ostra {

// What hangs over a building and says what it wants, as far as others drive it.
class BuildingBubble : public Component {
public:
  virtual bool DoClickEvent() = 0;  // a tap on the building does what it wants; false when that is nothing
  virtual void SetForcibleClose(bool state) = 0;  // out of sight while the building is selected
  virtual void RefreshEmppty() = 0;
};

}  // namespace Ostra
