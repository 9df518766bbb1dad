#pragma once

#include <vector>

#include "objects/Component.h"
#include "objects/RectTransform.h"
#include "world/Global.h"

namespace Ostra {

// Marks a bar or button over the scene. Elements that follow objects of the scene avoid its area.
class KeepClearArea : public Component {
public:
  static Global<std::vector<Ref<Object>>> All;  // all active objects with this component
  // Returns the areas of all active objects with this component in the space of `root`. Leaves out `except` and the
  // objects below it.
  static std::vector<Rect> areasOn(const RectTransform& root, const Object* except = nullptr);

  void onEnabled() override;
  void onDisabled() override;
};

}  // namespace Ostra
