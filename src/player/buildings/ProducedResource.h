#pragma once

#include <string_view>

#include "buildings/BuildingData.h"
#include "rules/Production.h"

namespace Ostra {

// Returns the code of the resource that a building produces, such as "Gold"; empty: it produces nothing.
std::string_view producedResource(const BuildingData& building);
// Returns the amount that a building held at its last_collect_time. This is stored_glod for gold, and stored_food for
// all other resources.
int32_t& producedAmount(BuildingData& building);
// Returns the rate of the speed-up that is running for the building's production; 0: none.
float speedUpRate(const BuildingData& building);
// Returns the player's bonus on all production, from talents, laws and the artefact.
rules::ResourceAmountModifier productionBonus();

}  // namespace Ostra
