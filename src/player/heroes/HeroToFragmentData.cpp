#include "heroes/HeroToFragmentData.h"

namespace Ostra {

const Described<HeroToFragmentData> kHeroToFragmentData = {
    {"Instance", &forScripts<HeroToFragmentData>},
    Members<&HeroToFragmentData::heroToFragmentList>{},
};

}  // namespace Ostra
