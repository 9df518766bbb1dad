#pragma once

#include "objects/Object.h"

namespace Ostra {

// Creates an arrow that bounces beside an object on a screen, for tutorials in scripts. They find it in
// native.GameSceneHelper. The caller destroys the arrow.
Ref<Object> AddTutorialArrow(Ref<Object> beside, float z);    // from above
Ref<Object> AddTutorialArrowLd(Ref<Object> beside, float z);  // from the upper right

}  // namespace Ostra
