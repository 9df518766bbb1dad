#pragma once

#include "objects/Component.h"

namespace Ostra {

// What stands about on free ground: carts, stalls, trees. Each child gives way while something is built where it is.
class SceneryProps : public Component {
public:
  float reach = 1;    // how far from its middle that may be
  Ref<Object> Looks;  // what stands in this land in the place of things of the same name

  void onFrame() override;

private:
  void suitLand();

  uint32_t seen_ = ~0u;  // of the ground's changes
  bool isKnown_ = false;
};

}  // namespace Ostra
