#pragma once

#include "objects/Component.h"

namespace Ostra {

// What the ground asks of a wall: whether troops may come there, because it has fallen.
class IBreach {
public:
  virtual ~IBreach() = default;
  virtual bool CheckPutHeroInCity(vec3 worldPos) const = 0;

  static bool isAt(vec3 worldPos);  // of the wall of this scene
};

}  // namespace Ostra
