#pragma once

#include <string>
#include <vector>

#include "viewmodels/Offer.h"

namespace Ostra {

// Heroes who may defend the city, ready to be shown. `tid` is what they are placed by: on the altar of the hero whom
// they relieve, or on a new one when that is 0.
struct DefenderViewModel {
  static std::vector<Offer> heroes(int64_t relieved);
  static void place(const std::string& tid, int64_t relieved);
};

}  // namespace Ostra
