#pragma once

#include "City.h"
#include "requests/Battles.h"

namespace Ostra {

// The heroes of a lineup, with all that a fight must know of them: their statistics, whom they lead, what they wear.
JsonArray fightersOf(City& owner, CityField lineup);
// The same in a few words, as lists show them.
JsonArray headsOf(const JsonArray& fighters);
int32_t combatPowerOfHero(City& owner, const JsonObject& hero);  // without the bonuses of a lineup

// What the client needs to fight for a city. `loot` lies in its stores and mines.
JsonObject matchOf(City& attacker, City& defender, const Loot& loot);
// One side of a fight in the arena, where nobody has walls.
JsonObject arenaSideOf(City& city, CityField lineup);

}  // namespace Ostra
