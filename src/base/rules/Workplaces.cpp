#include "rules/Workplaces.h"

#include <algorithm>

#include "tables/SpellTableItem.h"
#include "tables/Unit_draftTableItem.h"
#include "tables/workTableItem.h"

namespace Ostra::rules {

static JobObstacles obstaclesAt(const Workplace& place, int32_t level, int32_t mostJobs, int32_t num = 1) {
  return {.level = place.level<std::max(level, 1), .construction = place.isUnderConstruction, .jobs = num> mostJobs -
                   place.jobs};
}

JobObstacles obstaclesTo(const workTableItem& product, const Workplace& workshop, int32_t num) {
  constexpr int32_t kLongestQueue = 10;
  return obstaclesAt(workshop, product.UnlockWorkLevel, kLongestQueue, num);
}
JobObstacles obstaclesTo(const Unit_draftTableItem& draft, const Workplace& office) {
  return obstaclesAt(office, draft.DraftLevel, 1);
}
JobObstacles obstaclesTo(const SpellTableItem& tactic, const Workplace& laboratory) {
  return obstaclesAt(laboratory, tactic.TechLab_level, 1);
}

}  // namespace Ostra::rules
