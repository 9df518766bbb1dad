#pragma once

#include "objects/Component.h"
#include "values/Event.h"

namespace Ostra {

// How a unit fares, for the bar over it. Battles put one beside the BaseObject of each that fights.
class UnitHealth : public Component {
public:
  UnitHealth() = default;
  UnitHealth(const UnitHealth&) = delete;

  virtual float HP() const = 0;
  virtual float MaxHP() const = 0;

  Event<> OnChange;  // of either
};

}  // namespace Ostra
