#pragma once

#include <cstdint>
#include <set>
#include <string>

namespace Ostra {

class HeadlessClient;

// Prints the level that heroes need to win half of their battles on each map of the campaign and in raids. If `wanted`
// isn't empty, prints only the maps and raids with these names, such as "town_23" or "raid_6". The output is for
// content/strengths.txt; WinningLevels.h explains its lines.
void printStrengths(HeadlessClient& client, const std::set<std::string>& wanted, int32_t tries, int32_t seed);

}  // namespace Ostra
