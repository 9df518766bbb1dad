#pragma once

#include "City.h"
#include "requests/Battles.h"

namespace Ostra {

// Returns the heroes of a lineup with all data that a battle needs: their stats, soldiers and equipment.
JsonArray fightersOf(City& owner, CityDataField lineup);
// Returns the short form of these heroes for lists, without their stats, soldiers and equipment.
JsonArray headsOf(const JsonArray& fighters);
// Returns a hero's combat power, without the bonuses of a lineup.
int32_t combatPowerOfHero(City& owner, const JsonObject& hero);

// Returns the data that the client needs to attack a city. `loot` is distributed among the buildings that store or
// produce gold or food.
JsonObject matchOf(City& attacker, City& defender, const Loot& loot);
// Returns one side of a battle without buildings, such as in the arena or the drill.
JsonObject arenaSideOf(City& city, CityDataField lineup);

}  // namespace Ostra
