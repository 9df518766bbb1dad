#pragma once

#include <vector>

#include "objects/Component.h"
#include "objects/RectTransform.h"
#include "world/Global.h"

namespace Ostra {

// Marks a bar or button over the scene. Elements that follow objects of the scene avoid its area.
class KeepClearArea : public Component {
public:
  static Global<std::vector<Ref<Object>>> All;  // all visible objects with this component
  // Returns the areas of all visible objects with this component in the space of `root`, except those below `except`.
  static std::vector<Rect> areasOn(const RectTransform& root, const Object* except = nullptr);

  void onEnabled() override;
  void onDisabled() override;
};

}  // namespace Ostra
