#pragma once

#include <vector>

#include "drawing/Renderer.h"

namespace Ostra {

// The markers of a place without a hero. The arena and the drill use this class, too.
class InternalHeroPosState : public Component {
public:
  // Markers. The first one is for locked places, and its child is a sprite. Then follows one marker for each free
  // place.
  std::vector<Ref<Object>> Pos;

  void SetPos(int32_t index);  // shows only the marker at this index; -1: shows no marker
  // Also places the sprite of the first marker. If `isShow` is true, the sprite shows how the place `showIndex` is
  // unlocked.
  void SetPos(int32_t index, int32_t showIndex, bool isShow);
};

}  // namespace Ostra
