#pragma once

#include "objects/Component.h"

namespace Ostra {

// Scenery on free ground, such as carts, stalls and trees. Each prop is a child object, and is hidden while a building
// stands on its position.
class SceneryProps : public Component {
public:
  float reach = 1;    // a building within this distance hides the prop, in cells
  // Models for this variant of the map, such as trees with snow. Each model replaces the props with the same name.
  // Null: all props keep their models.
  Ref<Object> Looks;

  void onFrame() override;

private:
  void useModelsOfMapVariant();

  uint32_t knownChanges_ = ~0u;  // last value of GlobalData::changes
  bool hasRun_ = false;          // onFrame has run at least once
};

}  // namespace Ostra
