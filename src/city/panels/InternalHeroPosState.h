#pragma once

#include <vector>

#include "drawing/Renderer.h"

namespace Ostra {

// The markers of a lineup slot without a hero. The lineups in the town hall and in the arena have these markers.
class InternalHeroPosState : public Component {
public:
  // At most one of these markers is visible. Element 0 is the marker for a locked slot. All other elements are markers
  // for free slots.
  std::vector<Ref<Object>> Pos;

  void SetPos(int32_t index);  // shows only the marker at this index; -1: shows no marker
  // Like SetPos(index), but also places the icon for locked slots. `showIndex` is the index of the slot. `isShow` true:
  // the icon also shows how this slot is unlocked.
  void SetPos(int32_t index, int32_t showIndex, bool isShow);
};

}  // namespace Ostra
