#pragma once

#include <vector>

#include "objects/Component.h"

namespace Ostra {

// Shows or hides the outline of a unit. For that, the unit and its children move to another layer, on which an
// OutlineSystem draws outlines.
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
