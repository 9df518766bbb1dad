#include "heroes/HeroToFragmentData.h"

#include "state/PlayerRecord.h"

namespace Ostra {

const PlayerRecord kHeroToFragments({.clear = [] { HeroToFragmentData::Instance().heroToFragmentList.clear(); }});

const Described<HeroToFragmentData> kHeroToFragmentData =
    Members<&HeroToFragmentData::Instance, &HeroToFragmentData::heroToFragmentList>{};

}  // namespace Ostra
