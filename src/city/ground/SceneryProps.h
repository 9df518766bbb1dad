#pragma once

#include "objects/Component.h"

namespace Ostra {

// Scenery on free ground, such as carts, stalls and trees. Each child is hidden while a building covers its place.
class SceneryProps : public Component {
public:
  float reach = 1;    // a building within this distance hides the prop, in cells
  Ref<Object> Looks;  // children replace the props with the same name in this land; null: no replacements

  void onFrame() override;

private:
  void useModelsOfLand();

  uint32_t seen_ = ~0u;  // last value of GlobalData::changes
  bool isKnown_ = false;
};

}  // namespace Ostra
