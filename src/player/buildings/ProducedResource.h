#pragma once

#include <string_view>

#include "buildings/BuildingData.h"

namespace Ostra {

// Returns the code of the resource that a building produces, such as "Gold"; empty: it produces nothing.
std::string_view producedResource(const BuildingData& building);
// Returns the amount that a building held at its last_collect_time. This is stored_glod for gold, and stored_food for
// all other resources.
int32_t& producedAmount(BuildingData& building);

}  // namespace Ostra
