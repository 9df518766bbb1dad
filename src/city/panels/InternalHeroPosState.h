#pragma once

#include <vector>

#include "drawing/Renderer.h"

namespace Ostra {

// The markers of a place without a hero. The arena and the drill use it, too.
class InternalHeroPosState : public Component {
public:
  // The marker of a locked place, whose child is the sprite, then one marker for each free place.
  std::vector<Ref<Object>> Pos;

  void SetPos(int32_t index);  // shows only this marker; -1: none
  // Also sets up the sprite that tells how the place `showIndex` is unlocked.
  void SetPos(int32_t index, int32_t showIndex, bool isShow);
};

}  // namespace Ostra
