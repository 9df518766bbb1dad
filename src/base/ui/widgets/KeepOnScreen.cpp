#include "ui/widgets/KeepOnScreen.h"

#include <limits>

#include "canvas/Canvas.h"
#include "objects/RectTransform.h"
#include "reflection/Type.h"

namespace Ostra {

void KeepOnScreen::onLate() {
  transform().setLocalPosition(vec3(0));
  const Ref<Canvas> canvas = object().componentAbove<Canvas>(Search::Active);
  if (!canvas) return;
  const RectTransform& screen = RectTransform::of(canvas->object());
  vec2 low(std::numeric_limits<float>::max()), high(std::numeric_limits<float>::lowest());
  for (const Ref<Object>& part : Parts) {
    if (!part || !part->activeInTree() || RectTransform::of(*part).size().x <= 0) continue;
    const auto [lowest, highest] = screen.boundsOf(RectTransform::of(*part));
    low = glm::min(low, vec2(lowest));
    high = glm::max(high, vec2(highest));
  }
  if (low.x > high.x) return;
  const Rect area = screen.rect();
  const vec2 corner(area.x, area.y), opposite = corner + vec2(area.width, area.height);
  const vec2 least = corner + vec2(Margin.x, Margin.y) - low, most = opposite - vec2(Margin.z, Margin.w) - high;
  const vec2 way = glm::min(glm::max(vec2(0), least), glm::max(most, least));
  transform().setPosition(transform().position() + vec3(screen.transform().matrix() * vec4(way, 0, 0)));
}

const MemberTable<KeepOnScreen> kKeepOnScreen = Members<&KeepOnScreen::Parts, &KeepOnScreen::Margin>{};

}  // namespace Ostra
