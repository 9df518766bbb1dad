#pragma once

#include <cstdint>
#include <set>
#include <string>

namespace Ostra {

class LocalPlayer;

// Prints a line for each map of the campaign and each raid, or only for the names in `wanted`. A line has the name of
// the map, or "raid_" with the level of the player's town hall; the number of heroes; the lowest level with which they
// win half of the battles; and the percentage of the gold that a raid brings then. The output is for
// content/strengths.txt.
void printStrengths(LocalPlayer& player, const std::set<std::string>& wanted, int32_t tries, int32_t seed);

}  // namespace Ostra
