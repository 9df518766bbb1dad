#pragma once

#include <cstdint>

namespace Ostra {

class HeadlessClient;

// Prints how often each hero wins in random lineups of equal levels without stars: in the arena with three and five
// heroes a side, and in raids. Each hero should be in the better half of at least one column.
void printHeroes(HeadlessClient& client, int32_t tries, int32_t seed);

}  // namespace Ostra
