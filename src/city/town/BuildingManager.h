#pragma once

#include "town/BuildingInfo.h"

namespace Ostra {

// How a building falls in a battle, and how it is tinted.
class BuildingManager : public Component {
public:
  Ref<Object> roObj;  // the ruin of a small one

  void BuildingBomb(const BuildingInfo& info, float turn);  // turn: 0 to 1, the same whenever the battle is replayed
  void ColorTo(int32_t type, bool isFlash);                 // 1: red, 2: green, else its own colours
  void ColorTo(Color color, bool isTrue);
};

}  // namespace Ostra
