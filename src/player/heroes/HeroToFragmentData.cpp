#include "heroes/HeroToFragmentData.h"

#include "state/PlayerDataReset.h"

namespace Ostra {

const PlayerDataReset kHeroToFragments({.clear = [] { HeroToFragmentData::Instance().heroToFragmentList.clear(); }});

const MemberTable<HeroToFragmentData> kHeroToFragmentData =
    Members<&HeroToFragmentData::Instance, &HeroToFragmentData::heroToFragmentList>{};

}  // namespace Ostra
