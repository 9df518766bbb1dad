#include "heroes/HeroToFragmentData.h"

namespace Ostra {

const Described<HeroToFragmentData> kHeroToFragmentData =
    Members<&HeroToFragmentData::Instance, &HeroToFragmentData::heroToFragmentList>{};

}  // namespace Ostra
