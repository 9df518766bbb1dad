#include "heroes/HeroToFragmentData.h"

namespace Ostra {

const Described<HeroToFragmentData> kHeroToFragmentData = {
    {"Instance", &forScripts<HeroToFragmentData>},
    {"heroToFragmentList", &HeroToFragmentData::heroToFragmentList},
};

}  // namespace Ostra
