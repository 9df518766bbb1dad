#pragma once

#include "objects/Component.h"
#include "values/Event.h"

namespace Ostra {

// The health of a unit, for the bar over it. In battles every fighter has one on its object.
class UnitHealth : public Component {
public:
  UnitHealth() = default;
  UnitHealth(const UnitHealth&) = delete;

  virtual float HP() const = 0;
  virtual float MaxHP() const = 0;

  Event<> OnChange;  // health or maximum health
};

}  // namespace Ostra
