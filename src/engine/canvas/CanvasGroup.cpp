#include "canvas/CanvasGroup.h"

namespace Ostra {

void Mask::arrange() {
  const vec2 size = RectTransform::of(object()).size();
  if (std::exchange(lastSize_, size) != size) onSizeChanged();
}

const Described<CanvasGroup> kCanvasGroup = Members<&CanvasGroup::alpha, &CanvasGroup::blocksRaycasts>{};

const Described<Mask> kMask = {};

}  // namespace Ostra
