#pragma once

#include "objects/Component.h"

namespace Ostra {

// A wall that lets troops into the city where it has fallen.
class IBreach {
public:
  virtual ~IBreach() = default;
  virtual bool CheckPutHeroInCity(vec3 worldPos) const = 0;

  static bool isAt(vec3 worldPos);  // asks the wall of the current scene
};

}  // namespace Ostra
