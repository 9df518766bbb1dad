#pragma once

#include "../City.h"

// The player's progress in game modes with opponents from tables, such as the campaign.
namespace Ostra {

// `stage` is the id of a row in any table of stages except PlunderStage.
bool hasPassed(City& city, std::string_view stage);
void beginStagesOfWeek(City& city);

}  // namespace Ostra
