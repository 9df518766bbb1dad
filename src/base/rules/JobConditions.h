#pragma once

#include <cstdint>

namespace Ostra {
struct SpellTableItem;
struct Unit_draftTableItem;
struct workTableItem;
}  // namespace Ostra

// Conditions for beginning a job in a building: a product of the workshop, a draft of soldiers, the study of a tactic,
// or the opening of a chest.
namespace Ostra::rules {

struct BuildingWorkload {
  int32_t level = 0;  // level of the building; 0: it isn't built yet
  bool isUnderConstruction = false;
  int32_t jobs = 0;  // number of jobs that are running, waiting, or finished but not collected
};

// The reasons why a building can't begin a job.
struct MissingJobConditions {
  bool level = false;         // the building's level is too low
  bool construction = false;  // the building is being built or upgraded
  bool jobs = false;          // too many jobs are running, waiting, or finished but not collected
  explicit operator bool() const { return level || construction || jobs; }
};

// `num`: number of jobs that the player orders at once. The workshop does them one after another.
MissingJobConditions missingConditions(const workTableItem& product, const BuildingWorkload& workshop, int32_t num = 1);
MissingJobConditions missingConditions(const Unit_draftTableItem& draft, const BuildingWorkload& office);
MissingJobConditions missingConditions(const SpellTableItem& tactic, const BuildingWorkload& laboratory);
MissingJobConditions missingConditionsForChest(const BuildingWorkload& altar);

// A workshop can't be upgraded before its jobs are finished and collected. Other buildings can be upgraded during a
// job.
constexpr bool canUpgrade(const BuildingWorkload& workshop) {
  return !workshop.isUnderConstruction && workshop.jobs == 0;
}

}  // namespace Ostra::rules
