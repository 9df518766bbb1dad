#pragma once

#include "objects/Component.h"

namespace Ostra {

// Places on a model at which others aim, or where effects and bullets begin.
class UnitBindingPoint : public Component {
public:
  Ref<Object> HeadPoint, CenterPoint, FootPoint, FirePoint;
};

}  // namespace Ostra
