#pragma once

#include "town/BuildingInfo.h"

namespace Ostra {

// Plays the destruction of a building in a battle, and tints the building.
class BuildingManager : public Component {
public:
  Ref<Object> roObj;  // ruin that replaces a destroyed building of one cell

  // `turn` 0 to 1 rotates the ruin by 0 to 90 degrees. The value is the same in each replay.
  void BuildingBomb(const BuildingInfo& info, float turn);
  void ColorTo(int32_t type, bool isFlash);  // `type` 1: red, 2: green, other values: original colours
  void ColorTo(Color color, bool isTrue);
};

}  // namespace Ostra
