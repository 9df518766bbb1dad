#pragma once

#include "objects/Component.h"

namespace Ostra {

// A city wall that attackers can break. Troops can enter the city through the breach.
class IBreach {
public:
  virtual ~IBreach() = default;
  virtual bool CheckPutHeroInCity(vec3 worldPos) const = 0;

  static bool isAt(vec3 worldPos);  // true: heroes can be placed here, behind a breach
};

}  // namespace Ostra
