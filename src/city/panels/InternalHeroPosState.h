#pragma once

#include <vector>

#include "drawing/Renderer.h"

namespace Ostra {

// The markers of a lineup slot without a hero. The scenes of arena battles use this class, too.
class InternalHeroPosState : public Component {
public:
  // One of these markers is visible at a time. Element 0 is for a locked slot, and its child is an icon. The other
  // elements are for free slots, one for each slot of the lineup.
  std::vector<Ref<Object>> Pos;

  void SetPos(int32_t index);  // shows only the marker at this index; -1: shows no marker
  // Like SetPos(index), but also places the icon for locked slots. `showIndex` is the index of the locked slot.
  // `isShow` true: the icon also shows how this slot is unlocked.
  void SetPos(int32_t index, int32_t showIndex, bool isShow);
};

}  // namespace Ostra
