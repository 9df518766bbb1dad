#pragma once

#include "objects/Component.h"

namespace Ostra {

// Points on a model, for aiming at it and for the start of effects and bullets.
class UnitBindingPoint : public Component {
public:
  Ref<Object> HeadPoint, CenterPoint, FootPoint, FirePoint;
};

}  // namespace Ostra
