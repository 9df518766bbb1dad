#include "rules/Feats.h"

#include "tables/Feat_levelTableItem.h"
#include "tables/Feat_talentTableItem.h"

namespace Ostra::rules {

OfficialRankProgress neededFor(const Feat_levelTableItem& rank) {
  return {rank.Condition_CityLevel, rank.Condition_Might, rank.Condition_Honor};
}

int32_t spentTalentPoints(const TableProvider& tables, const TalentLevels& levelOf) {
  int32_t points = 0;
  for (const Feat_talentTableItem& each : tables.get<Feat_talentTableItem>())
    if (each.Level <= levelOf(each.Action)) points += each.Talent_cost;
  return points;
}

int32_t talentPointsLeft(const TableProvider& tables, int32_t rank, int32_t spent) {
  const auto* const row = tables.get<Feat_levelTableItem>().find(std::to_string(rank));
  return (row ? row->TalentNum : 0) - spent;
}

MissingTalentConditions missingConditions(
    const Feat_talentTableItem& next, int32_t rank, int32_t pointsLeft, const TalentLevels& levelOf) {
  MissingTalentConditions obstacles{.rank = rank < next.Feat_level, .points = pointsLeft < next.Talent_cost};
  for (int32_t i = Feat_talentTableItem::Unlock_talent_ID_Count() - 1; i >= 0; --i)
    if (const std::string_view first = next.GetUnlock_talent_ID_ByIndex(i);
        !first.empty() && levelOf(first) < next.GetUnlock_talent_level_ByIndex(i))
      obstacles.talent = i;
  return obstacles;
}

}  // namespace Ostra::rules
