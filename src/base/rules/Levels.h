#pragma once

#include <cstdint>

#include "tables/Table.h"

namespace Ostra {
struct exp_levelsTableItem;
struct vip_levelsTableItem;
}  // namespace Ostra

// Computes levels from experience. Experience is a total over all levels: it doesn't restart at 0 with a new level.
namespace Ostra::rules {

// Returns the level for this experience, at least `level`.
int32_t levelAfter(int32_t level, int32_t exp, const Table<exp_levelsTableItem>& levels);
int32_t vipLevel(int32_t exp, const Table<vip_levelsTableItem>& levels);

}  // namespace Ostra::rules
