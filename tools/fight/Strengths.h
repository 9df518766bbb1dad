#pragma once

#include <cstdint>
#include <set>
#include <string>

namespace Ostra {

class HeadlessClient;

// Prints the levels that heroes need to win half and 8 of 10 battles, for each stage and for raids. `tries` is the
// maximum number of battles for each size of a lineup. If `wanted` isn't empty, prints only the stages and raids with
// these names, such as "Tower_5" or "raid_6". The output is for content/strengths.txt; WinningLevels.h explains its
// lines.
void printStrengths(HeadlessClient& client, const std::set<std::string>& wanted, int32_t tries, int32_t seed);

}  // namespace Ostra
