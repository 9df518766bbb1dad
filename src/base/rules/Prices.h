#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "tables/Table.h"

namespace Ostra {
struct globalsTableItem;
}

// What gems buy. Client and service reckon it alike; the steps of the prices stand in the table globals.
namespace Ostra::rules {

int32_t gemsForTime(double seconds, const Table<globalsTableItem>& globals);
int32_t gemsForResources(double amount, const Table<globalsTableItem>& globals);
// To end the work at a building of that code name at once. What is nearly done ends for free, but that at the gate.
int32_t gemsToFinish(std::string_view building, double seconds, const Table<globalsTableItem>& globals);

// The row of the table req that one more raid costs after so many today; empty while they are free.
std::string priceOfRaid(int32_t raidsToday, const Table<globalsTableItem>& globals);

}  // namespace Ostra::rules
