#pragma once

#include "../City.h"
#include "rules/Bounties.h"

namespace Ostra {

void countBountyAction(City& city, BountyAction deed, int32_t amount = 1);
void countBountyAction(City& city, BountyAction deed, int32_t amount, WallTime done);  // it may be a while ago
void beginTasksOfDay(City& city);

}  // namespace Ostra
