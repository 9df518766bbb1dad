#pragma once

#include <vector>

#include "canvas/RectTransform.h"
#include "objects/Component.h"
#include "world/Global.h"

namespace Ostra {

// On a bar or a button that lies over the scene: what follows things of the scene keeps clear of it.
class KeepClearArea : public Component {
public:
  static Global<std::vector<Ref<Object>>> All;                                                  // that are in sight
  static std::vector<Rect> areasOn(const RectTransform& root, const Object* except = nullptr);  // not those below it

  void onEnabled() override;
  void onDisabled() override;
};

}  // namespace Ostra
