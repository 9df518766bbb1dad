#pragma once

#include <cstdint>

namespace Ostra {

class HeadlessClient;

// Prints how often each hero wins in random lineups: in the arena with three and five heroes a side, and as an attacker
// in raids. The heroes of these lineups have the same level and no stars. Each hero should be in the better half of at
// least one column.
void printHeroes(HeadlessClient& client, int32_t tries, int32_t seed);

}  // namespace Ostra
