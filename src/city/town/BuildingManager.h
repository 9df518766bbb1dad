#pragma once

#include "town/BuildingInfo.h"

namespace Ostra {

// Plays the destruction of a building in a battle, and tints the building.
class BuildingManager : public Component {
public:
  Ref<Object> roObj;  // ruin for buildings of one cell

  // `turn` is the rotation of the ruin, 0 to 1. The value is the same in each replay.
  void BuildingBomb(const BuildingInfo& info, float turn);
  void ColorTo(int32_t type, bool isFlash);  // 1: red, 2: green, other values: original colours
  void ColorTo(Color color, bool isTrue);
};

}  // namespace Ostra
