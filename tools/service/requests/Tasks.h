#pragma once

#include "../City.h"
#include "rules/Bounties.h"

namespace Ostra {

void countBountyAction(City& city, BountyAction deed, int32_t amount = 1);
// Counts an action that the player did at the time `done`.
void countBountyAction(City& city, BountyAction deed, int32_t amount, WallTime done);
void beginTasksOfDay(City& city);
void beginTasksOfWeek(City& city);

}  // namespace Ostra
