#pragma once

#include <vector>

#include "objects/Component.h"

namespace Ostra {

// On a unit: puts it, with all that belongs to it, on a layer whose units have a line around them, and back. An
// OutlineSystem draws it.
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
