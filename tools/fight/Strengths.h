#pragma once

#include <cstdint>
#include <set>
#include <string>

namespace Ostra {

class Player;

// Prints, a line each: a map of the campaign, or "raid_" with the level of his town hall; how many heroes a player
// leads; the least level with which they win every second time; how much of the gold a raid brings then, in percent.
// Only for the named ones, if there are any. Made-up players go by it: they fight no battles themselves.
void printStrengths(Player& player, const std::set<std::string>& wanted, int32_t tries, int32_t seed);

}  // namespace Ostra
