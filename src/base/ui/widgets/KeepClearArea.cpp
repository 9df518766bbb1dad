#include "ui/widgets/KeepClearArea.h"

#include "reflection/Type.h"

namespace Ostra {

Global<std::vector<Ref<Object>>> KeepClearArea::All;

std::vector<Rect> KeepClearArea::areasOn(const RectTransform& root, const Object* except) {
  std::vector<Rect> areas;
  for (const Ref<Object>& cover : *All) {
    if (except && cover->isBelow(*except)) continue;
    const auto [low, high] = root.boundsOf(RectTransform::of(*cover));
    areas.push_back({low.x, low.y, high.x - low.x, high.y - low.y});
  }
  return areas;
}

void KeepClearArea::onEnabled() { All->push_back(object()); }
void KeepClearArea::onDisabled() { std::erase(*All, Ref<Object>(object())); }

const MemberTable<KeepClearArea> kKeepClearArea = {};

}  // namespace Ostra
