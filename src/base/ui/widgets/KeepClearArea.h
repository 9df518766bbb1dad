#pragma once

#include <vector>

#include "objects/Component.h"
#include "world/Global.h"

namespace Ostra {

// Marks a bar over a MapView. The map shows no signs below it.
class KeepClearArea : public Component {
public:
  static Global<std::vector<Ref<Object>>> All;  // all active objects with this component

  void onEnabled() override;
  void onDisabled() override;
};

}  // namespace Ostra
