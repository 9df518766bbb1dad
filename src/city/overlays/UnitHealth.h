#pragma once

#include "objects/Component.h"
#include "world/Event.h"

namespace Ostra {

// The health of a unit, for the health bar over it. In battles each fighter has a UnitHealth on its object.
class UnitHealth : public Component {
public:
  UnitHealth() = default;
  UnitHealth(const UnitHealth&) = delete;

  virtual float HP() const = 0;
  virtual float MaxHP() const = 0;

  Event<> OnChange;  // raised after damage and healing
};

}  // namespace Ostra
