#pragma once

#include "City.h"
#include "requests/Battles.h"

namespace Ostra {

// Returns the heroes of a lineup with all that a battle needs: their stats, soldiers and equipment.
JsonArray fightersOf(City& owner, CityField lineup);
// Returns the short form of these heroes that lists show.
JsonArray headsOf(const JsonArray& fighters);
int32_t combatPowerOfHero(City& owner, const JsonObject& hero);  // without the bonuses of a lineup

// Returns what the client needs to attack a city. `loot` is spread over its stores and mines.
JsonObject matchOf(City& attacker, City& defender, const Loot& loot);
// Returns one side of a battle in the arena, where there are no buildings.
JsonObject arenaSideOf(City& city, CityField lineup);

}  // namespace Ostra
