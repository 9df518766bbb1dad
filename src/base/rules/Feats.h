#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "tables/TableProvider.h"

namespace Ostra {
struct Feat_levelTableItem;
struct Feat_talentTableItem;
}  // namespace Ostra

// Official ranks, and the talents that players learn with points from their rank.
namespace Ostra::rules {

// The values on which official ranks depend: those of a player, or the minimum for a rank.
struct OfficialRankProgress {
  int32_t level = 0, might = 0, honour = 0;  // might: the battle power of the heroes in the attack lineup

  bool reaches(const OfficialRankProgress& needed) const {
    return level >= needed.level && might >= needed.might && honour >= needed.honour;
  }
};
OfficialRankProgress neededFor(const Feat_levelTableItem& rank);

// Returns the level of a talent or law by its `Action`; 0: not learnt.
using TalentLevels = std::function<int32_t(std::string_view action)>;

int32_t spentTalentPoints(const TableProvider& tables, const TalentLevels& levelOf);
int32_t talentPointsLeft(const TableProvider& tables, int32_t rank, int32_t spent);

// The unmet conditions for a level of a talent.
struct MissingTalentConditions {
  bool rank = false;
  int32_t talent = -1;  // index of the first Unlock_talent_ID that hasn't reached the required level; -1: none
  bool points = false;
  explicit operator bool() const { return rank || talent >= 0 || points; }
};
MissingTalentConditions missingConditions(
    const Feat_talentTableItem& next, int32_t rank, int32_t pointsLeft, const TalentLevels& levelOf);

}  // namespace Ostra::rules
