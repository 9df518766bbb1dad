#include "canvas/CanvasGroup.h"

namespace Ostra {

void Mask::arrange() {
  const vec2 size = RectTransform::of(object()).size();
  if (std::exchange(lastSize_, size) != size) onSizeChanged();
}

const MemberTable<CanvasGroup> kCanvasGroup = Members<&CanvasGroup::alpha, &CanvasGroup::blocksRaycasts>{};

const MemberTable<Mask> kMask = {};

}  // namespace Ostra
