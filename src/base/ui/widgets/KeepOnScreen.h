#pragma once

#include <vector>

#include "objects/Component.h"

namespace Ostra {

// Keeps a menu that follows something in the scene on the screen, so that the player can always reach its buttons.
class KeepOnScreen : public Component {
public:
  std::vector<Ref<Object>> Parts;  // objects below this one; only the active ones count
  vec4 Margin{0};                  // space that stays free at the edges of the screen: left, bottom, right, top

  void onLate() override;
};

}  // namespace Ostra
