#include "rules/Levels.h"

#include <fmt/format.h>

#include "tables/exp_levelsTableItem.h"
#include "tables/vip_levelsTableItem.h"

namespace Ostra::rules {

int32_t levelAfter(int32_t level, int32_t exp, const Table<exp_levelsTableItem>& levels) {
  const auto row = [&](int32_t of) { return levels.find(fmt::format_int(of).str()); };
  int64_t left = exp;
  for (int32_t passed = 1; passed < level; ++passed)
    if (const auto* const each = row(passed)) left -= each->ExpPoints;
  while (level < static_cast<int32_t>(levels.size())) {
    const exp_levelsTableItem* const now = row(level);
    if (!now || left < now->ExpPoints) break;
    left -= now->ExpPoints;
    ++level;
  }
  return level;
}

int32_t vipLevel(int32_t exp, const Table<vip_levelsTableItem>& levels) {
  int32_t reached = 0;
  for (int32_t level = 0; level < static_cast<int32_t>(levels.size()); ++level) {
    const vip_levelsTableItem* const row = levels.find(fmt::format_int(level).str());
    if (!row || exp < row->chargeAmount) break;
    reached = level;
  }
  return reached;
}

}  // namespace Ostra::rules
