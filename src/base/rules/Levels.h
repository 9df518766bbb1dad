#pragma once

#include <cstdint>

#include "tables/Table.h"

namespace Ostra {
struct exp_levelsTableItem;
struct vip_levelsTableItem;
}  // namespace Ostra

// Which level an amount of experience reaches. Experience is counted over all levels.
namespace Ostra::rules {

int32_t levelAfter(int32_t level, int32_t exp, const Table<exp_levelsTableItem>& levels);  // never below `level`
int32_t vipLevel(int32_t exp, const Table<vip_levelsTableItem>& levels);

}  // namespace Ostra::rules
