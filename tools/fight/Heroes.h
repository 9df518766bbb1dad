#pragma once

#include <cstdint>

namespace Ostra {

class Player;

// Prints how often each hero won, of equal levels and without stars, with others by chance: in the arena, three and
// five a side, and in raids. Each should be among the best half somewhere.
void printHeroes(Player& player, int32_t tries, int32_t seed);

}  // namespace Ostra
