#include "rules/Daily.h"

#include <algorithm>

#include "tables/Feat_levelTableItem.h"
#include "tables/Unit_draftTableItem.h"
#include "tables/vipPrivilegeTableItem.h"

namespace Ostra::rules {

bool mayRecruit(const TableProvider& tables, const RecruitOffer& way, int32_t vipLevel, int32_t today) {
  if (!*way.limit) return true;
  const auto* const privilege = tables.get<vipPrivilegeTableItem>().find(way.limit + std::to_string(vipLevel));
  return privilege && today < privilege->ModifyValue;
}

bool mayDraft(const Unit_draftTableItem& kind, int32_t today) { return today < kind.DailyTimes; }

int32_t lawsLeft(const TableProvider& tables, int32_t featLevel, int32_t today) {
  const auto* const feats = tables.get<Feat_levelTableItem>().find(std::to_string(featLevel));
  return std::max(0, (feats ? feats->LawDailyTimes : 0) - today);
}

}  // namespace Ostra::rules
