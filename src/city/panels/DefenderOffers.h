#pragma once

#include <string>
#include <vector>

#include "panels/CityOffers.h"

namespace Ostra {

// Heroes who may defend the city, ready to be shown. `tid` is what they are placed by.
struct DefenderOffers {
  static std::vector<CityOffer> heroes(Ref<BuildingInfo> altar);  // for this altar; none: for a new one
  static void place(const std::string& tid, Ref<BuildingInfo> altar);
};

}  // namespace Ostra
