#include "town/UnitBindingPoint.h"

namespace Ostra {

const MemberTable<UnitBindingPoint> kUnitBindingPoint = Members<&UnitBindingPoint::HeadPoint,
    &UnitBindingPoint::CenterPoint, &UnitBindingPoint::FootPoint, &UnitBindingPoint::FirePoint>{};

}  // namespace Ostra
