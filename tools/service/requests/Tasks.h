#pragma once

#include "../City.h"
#include "rules/Bounties.h"

namespace Ostra {

void countDeed(City& city, Deed deed, int32_t amount = 1);
void beginTasksOfDay(City& city);

}  // namespace Ostra
