#pragma once

#include "objects/Component.h"

namespace Ostra {

// Points on a model at which attackers aim, and at which effects and bullets start.
class UnitBindingPoint : public Component {
public:
  Ref<Object> HeadPoint, CenterPoint, FootPoint, FirePoint;
};

}  // namespace Ostra
