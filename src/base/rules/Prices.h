#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "tables/Table.h"

namespace Ostra {
struct globalsTableItem;
}

// Prices in gems, and the price of a raid. Client and service compute these alike, from rows of the table globals.
namespace Ostra::rules {

int32_t gemsForTime(double seconds, const Table<globalsTableItem>& globals);
int32_t gemsForResources(double amount, const Table<globalsTableItem>& globals);
// Returns the price for finishing a construction at once. It is free if less than BUILDING_FAST_TIME_LIMIT seconds are
// left; the gate is only free in the last second. `building` is the building's code name.
int32_t gemsToFinish(std::string_view building, double seconds, const Table<globalsTableItem>& globals);

// Returns the row of the table req with the price of the next raid; empty while the day's free raids last.
std::string priceOfRaid(int32_t raidsToday, const Table<globalsTableItem>& globals);

}  // namespace Ostra::rules
