#include "GroundTest.h"

namespace Ostra {

const Described<TestBuilding> kTestBuilding = {};

}  // namespace Ostra
