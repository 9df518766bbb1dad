#include "town/UnitBindingPoint.h"

namespace Ostra {

const Described<UnitBindingPoint> kUnitBindingPoint = {
    {"HeadPoint", &UnitBindingPoint::HeadPoint},
    {"CenterPoint", &UnitBindingPoint::CenterPoint},
    {"FootPoint", &UnitBindingPoint::FootPoint},
    {"FirePoint", &UnitBindingPoint::FirePoint},
};

}  // namespace Ostra
