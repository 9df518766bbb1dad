#include "heroes/HeroToFragmentData.h"

#include "state/PlayerRecord.h"

namespace Ostra {

const PlayerRecord kHeroToFragments({.clear = [] { HeroToFragmentData::Instance().heroToFragmentList.clear(); }});

const Described<HeroToFragmentData> kHeroToFragmentData = {
    {"Instance", &forScripts<HeroToFragmentData>},
    Members<&HeroToFragmentData::heroToFragmentList>{},
};

}  // namespace Ostra
