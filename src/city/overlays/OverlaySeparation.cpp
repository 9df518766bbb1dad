#include "overlays/OverlaySeparation.h"

#include <cmath>

namespace Ostra {

void separateOverlays(std::vector<ReservedOverlayArea>& all, float part) {
  for (size_t second = all.size(); second-- > 1;) {
    for (size_t first = second; first-- > 0;) {
      const ReservedOverlayArea& later = all[second];
      ReservedOverlayArea& earlier = all[first];
      const vec2 off = earlier.middle - later.middle, covered = earlier.half + later.half - glm::abs(off);
      if (earlier.isFixed || covered.x <= 0 || covered.y <= 0) continue;
      const bool isAside = covered.x < covered.y || (earlier.wasMovedVertically && !later.isFixed);
      earlier.wasMovedVertically = earlier.wasMovedVertically || (later.isFixed && !isAside);
      (isAside ? earlier.middle.x : earlier.middle.y) +=
          part * (isAside ? std::copysign(covered.x, off.x) : std::copysign(covered.y, off.y));
    }
  }
}

}  // namespace Ostra
