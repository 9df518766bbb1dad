#pragma once

#include <string>
#include <vector>

#include "viewmodels/Offer.h"

namespace Ostra {

// Heroes that can defend the city, as data for screens. `relieved` is the id of the hero to replace; 0: no hero is
// replaced, and the new hero gets its own altar. `tid` is the id of the new hero.
struct DefenderViewModel {
  static std::vector<Offer> heroes(int64_t relieved);
  static void place(const std::string& tid, int64_t relieved);
};

}  // namespace Ostra
