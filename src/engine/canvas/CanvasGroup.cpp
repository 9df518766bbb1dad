#include "canvas/CanvasGroup.h"

namespace Ostra {

void Mask::arrange() {
  const vec2 size = RectTransform::of(object()).size();
  if (std::exchange(toldSize_, size) != size) onSizeChanged();
}

const Described<CanvasGroup> kCanvasGroup = {
    {"alpha", &CanvasGroup::alpha},
    {"blocksRaycasts", &CanvasGroup::blocksRaycasts},
};

const Described<Mask> kMask = {};

}  // namespace Ostra
