#pragma once

#include "../City.h"

// How far a player has come in the modes whose opponents stand in tables.
namespace Ostra {

bool hasPassed(City& city, std::string_view stage);  // of any of these tables
void beginStagesOfWeek(City& city);

}  // namespace Ostra
