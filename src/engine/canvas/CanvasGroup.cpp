#include "canvas/CanvasGroup.h"

namespace Ostra {

const Described<CanvasGroup> kCanvasGroup = {
    {"alpha", &CanvasGroup::alpha},
    {"blocksRaycasts", &CanvasGroup::blocksRaycasts},
};

const Described<Mask> kMask = {};

}  // namespace Ostra
