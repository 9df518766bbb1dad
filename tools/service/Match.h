#pragma once

#include "City.h"

namespace Ostra {

// The heroes of a lineup, with all that a fight must know of them: their statistics, whom they lead, what they wear.
JsonArray fightersOf(City& owner, std::string_view lineup);

// What the client needs to fight for a city. `loot` lies in its stores and mines.
struct Loot {
  int32_t gold = 0, food = 0;
};
JsonObject matchOf(City& attacker, City& defender, int64_t defenderId, const Loot& loot);

}  // namespace Ostra
