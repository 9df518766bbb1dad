#pragma once

#include "objects/Component.h"

namespace Ostra {

// Scenery on free ground, such as carts, stalls and trees. Each child is hidden while a building covers its place.
class SceneryProps : public Component {
public:
  float reach = 1;    // a building within this distance hides the prop, in cells
  Ref<Object> Looks;  // models for this variant of the map; each replaces the props with its name; null: none

  void onFrame() override;

private:
  void useModelsOfLand();

  uint32_t seen_ = ~0u;  // last value of GlobalData::changes
  bool isKnown_ = false;
};

}  // namespace Ostra
