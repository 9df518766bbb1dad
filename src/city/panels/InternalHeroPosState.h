#pragma once

#include <vector>

#include "drawing/Renderer.h"

namespace Ostra {

// The markers of a lineup slot without a hero. The scenes of arena battles use this class, too.
class InternalHeroPosState : public Component {
public:
  // Markers. The first one is for a locked slot, and its child is a sprite. Then follows one marker for each free slot.
  std::vector<Ref<Object>> Pos;

  void SetPos(int32_t index);  // shows only the marker at this index; -1: shows no marker
  // Also places the sprite of the first marker. If `isShow` is true, the sprite shows how the slot `showIndex` is
  // unlocked.
  void SetPos(int32_t index, int32_t showIndex, bool isShow);
};

}  // namespace Ostra
