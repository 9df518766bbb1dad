#pragma once

#include "objects/Object.h"

namespace Ostra {

// An arrow that bounces beside something on a screen, for lessons that scripts bring: native.GameSceneHelper has them.
// The caller takes it away.
Ref<Object> AddTutorialArrow(Ref<Object> beside, float z);    // from above
Ref<Object> AddTutorialArrowLd(Ref<Object> beside, float z);  // from the upper right

}  // namespace Ostra
