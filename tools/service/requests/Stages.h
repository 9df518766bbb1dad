#pragma once

#include "../City.h"

// The player's progress in game modes with opponents from tables, such as the campaign.
namespace Ostra {

bool hasPassed(City& city, std::string_view stage);  // `stage` is the id of a row in any table of stages
void beginStagesOfWeek(City& city);

}  // namespace Ostra
