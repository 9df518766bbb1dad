#pragma once

#include "objects/Component.h"

namespace Ostra {

// Scenery on free ground, such as carts, stalls and trees. Each prop is a child object, and is hidden while a building
// stands on its position.
class SceneryProps : public Component {
public:
  float reach = 1;    // a building within this distance hides the prop, in cells
  Ref<Object> Looks;  // models for this variant of the map; each replaces the props with its name; null: none

  void onFrame() override;

private:
  void useModelsOfMapVariant();

  uint32_t knownChanges_ = ~0u;  // last value of GlobalData::changes
  bool hasRun_ = false;          // onFrame has run at least once
};

}  // namespace Ostra
