#pragma once

#include "objects/Object.h"

namespace Ostra {

// These functions create an arrow that bounces beside an object on a screen, for tutorials in scripts. Scripts find
// them in native.GameSceneHelper. The caller destroys the arrow.
// z: depth of the arrow; 0: the depth of the object
Ref<Object> AddTutorialArrow(Ref<Object> beside, float z);    // the arrow points down
Ref<Object> AddTutorialArrowLd(Ref<Object> beside, float z);  // the arrow points to the lower left

}  // namespace Ostra
