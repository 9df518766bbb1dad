#include "rules/Heroes.h"

#include <algorithm>

#include "tables/heroTableItem.h"
#include "tables/hero_advanceTableItem.h"
#include "tables/hero_levelsTableItem.h"
#include "values/Geometry.h"

namespace Ostra::rules {

const Recruiting* recruiting(HeroRecruitKind kind) {
  const auto found = std::ranges::find(kRecruiting, kind, &Recruiting::kind);
  return found == std::end(kRecruiting) ? nullptr : found;
}

const hero_advanceTableItem* HeroGrowth::atStar(const heroTableItem& kind, int32_t star) const {
  return stars.find(fmt::format("{}{}", kind.Quality, star));
}

const hero_advanceTableItem* HeroGrowth::nextStar(const heroTableItem& kind, int32_t star) const {
  return star < kind.AdvanceLimit ? atStar(kind, star + 1) : nullptr;
}

const hero_levelsTableItem* HeroGrowth::nextLevel(const heroTableItem& kind, int32_t level, int32_t star) const {
  const hero_advanceTableItem* const now = atStar(kind, star);
  return now && level < now->MaxLevel ? levels.find(std::to_string(level + 1)) : nullptr;
}

int32_t draftSeconds(int32_t seconds, float savedRate) {
  return toInt(static_cast<float>(seconds) * (1 - savedRate));
}

}  // namespace Ostra::rules
