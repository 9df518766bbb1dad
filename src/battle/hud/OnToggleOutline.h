#pragma once

#include <vector>

#include "objects/Component.h"

namespace Ostra {

// Switches the outline of a unit on and off. The unit and its children move to another layer, and an OutlineSystem
// draws the outline.
class OnToggleOutline : public Component {
public:
  static constexpr int32_t kOwn = 9, kEnemies = 11;

  void OnToggleUnit() { toggle(kOwn); }
  void OnToggleEnemyUnit() { toggle(kEnemies); }
  void onDestroyed() override;

  static const std::vector<Ref<Object>>& toggled();

private:
  void toggle(int32_t layer);
};

}  // namespace Ostra
