#pragma once

#include <cstdint>

#include "net/messages/Heroes.h"
#include "tables/Table.h"

namespace Ostra {
struct hero_advanceTableItem;
struct hero_levelsTableItem;
struct heroTableItem;
}  // namespace Ostra

// How heroes come to the tavern, and what they need to grow. Client and service reckon it alike.
namespace Ostra::rules {

struct Recruiting {
  HeroRecruitKind kind;
  const char* voucher;     // the item that pays for one; empty: gems do, more each time of a day
  const char* pause;       // a row of globals: seconds between two free ones; empty: there are none
  const char* lastFree;    // the attribute of the tavern that remembers the last free one
  int32_t lowest, highest;  // quality of those who come
};
inline constexpr Recruiting kRecruiting[] = {
    {HeroRecruitKind::Normal, "Ite_trainhero_1", "HERO_MIDTIME", "midTime", 3, 4},
    {HeroRecruitKind::Large, "Ite_trainhero_2", "HERO_LARGETIME", "largeTime", 4, 5},
    {HeroRecruitKind::Preferential, "", "", "", 3, 5},
};
const Recruiting* recruiting(HeroRecruitKind kind);  // none: it isn't offered

struct HeroGrowth {
  Table<hero_levelsTableItem> levels;
  Table<hero_advanceTableItem> stars;

  // The rows with what a hero's next level and next star need; none when it can't rise so.
  const hero_levelsTableItem* nextLevel(const heroTableItem& kind, int32_t level, int32_t star) const;
  const hero_advanceTableItem* nextStar(const heroTableItem& kind, int32_t star) const;
  const hero_advanceTableItem* atStar(const heroTableItem& kind, int32_t star) const;
};

int32_t draftSeconds(int32_t seconds, float savedRate);  // how long a draft takes; the building saves a part

}  // namespace Ostra::rules
