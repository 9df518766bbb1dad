#pragma once

#include <string>
#include <vector>

#include "viewmodels/Offer.h"

namespace Ostra {

// Heroes that can defend the city, as data for screens. A new defender gets its own altar, or replaces another hero on
// an altar. `relieved` is the id of the replaced hero; 0: no hero is replaced. `tid` is the id of the new hero.
struct DefenderViewModel {
  static std::vector<Offer> heroes(int64_t relieved);
  static void place(const std::string& tid, int64_t relieved);
};

}  // namespace Ostra
