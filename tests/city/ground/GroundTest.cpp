#include "GroundTest.h"

namespace Ostra {

const MemberTable<TestBuilding> kTestBuilding = {};

}  // namespace Ostra
