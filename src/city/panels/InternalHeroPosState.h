#pragma once

#include <vector>

#include "drawing/Renderer.h"

namespace Ostra {

// What lies on a place of a formation where nobody stands. The arena and the drill use it, too.
class InternalHeroPosState : public Component {
public:
  std::vector<Ref<Object>> Pos;  // first that of a locked place, whose child is the sprite; then for each free place

  void SetPos(int32_t index);  // shows that one alone; none when there is no such one
  // The same for the place `showIndex`, whose sprite says what opens it.
  void SetPos(int32_t index, int32_t showIndex, bool isShow);
};

}  // namespace Ostra
