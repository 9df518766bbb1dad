#include "rules/JobConditions.h"

#include <algorithm>

#include "tables/SpellTableItem.h"
#include "tables/Unit_draftTableItem.h"
#include "tables/workTableItem.h"

namespace Ostra::rules {

static MissingJobConditions missingConditionsAt(
    const BuildingWorkload& place, int32_t level, int32_t mostJobs, int32_t num = 1) {
  const bool isLevelTooLow = place.level < std::max(level, 1);
  const bool isQueueTooShort = num > mostJobs - place.jobs;
  return {.level = isLevelTooLow, .construction = place.isUnderConstruction, .jobs = isQueueTooShort};
}

MissingJobConditions missingConditions(const workTableItem& product, const BuildingWorkload& workshop, int32_t num) {
  constexpr int32_t kLongestQueue = 10;
  return missingConditionsAt(workshop, product.UnlockWorkLevel, kLongestQueue, num);
}
MissingJobConditions missingConditions(const Unit_draftTableItem& draft, const BuildingWorkload& office) {
  return missingConditionsAt(office, draft.DraftLevel, 1);
}
MissingJobConditions missingConditions(const SpellTableItem& tactic, const BuildingWorkload& laboratory) {
  return missingConditionsAt(laboratory, tactic.TechLab_level, 1);
}
MissingJobConditions missingConditionsForChest(const BuildingWorkload& altar) {
  return missingConditionsAt(altar, 1, 1);
}

}  // namespace Ostra::rules
