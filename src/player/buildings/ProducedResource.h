#pragma once

#include <string_view>

#include "buildings/BuildingData.h"

namespace Ostra {

// Returns the code of the resource that a building produces, such as "Gold" or "Gem"; empty: it produces nothing.
std::string_view producedResource(const BuildingData& building);
// The amount that a producing building held at its last_collect_time. stored_food has everything but gold.
int32_t& producedAmount(BuildingData& building);

}  // namespace Ostra
