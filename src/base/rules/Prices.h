#pragma once

#include <cstdint>

#include "tables/Table.h"

namespace Ostra {
struct globalsTableItem;
}

// What gems buy. Client and service reckon it alike; the steps of the prices stand in the table globals.
namespace Ostra::rules {

int32_t gemsForTime(double seconds, const Table<globalsTableItem>& globals);
int32_t gemsForResources(double amount, const Table<globalsTableItem>& globals);

}  // namespace Ostra::rules
