#pragma once

#include "objects/Component.h"

namespace Ostra {

// Scenery on free ground, such as carts, stalls and trees. Each prop is a child object, and is hidden while a building
// stands near it. In battles, a hidden prop stays hidden.
class SceneryProps : public Component {
public:
  // Half the side of a square around the prop, in cells. A building that covers the prop's position, or a corner or the
  // middle of a side of this square, hides the prop.
  float reach = 1;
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
