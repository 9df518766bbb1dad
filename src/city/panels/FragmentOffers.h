#pragma once

#include <string>
#include <vector>

#include "offers/Offer.h"
#include "values/Callback.h"

// What is made of fragments, ready to be shown.
namespace Ostra {

struct FragmentOffers {
  // Those that the player has. `held` of `most` are there, and `level` is the quality of what they make.
  static std::vector<Offer> held();
  static int32_t num(const std::string& tid);  // how many there are
  static void make(const std::string& tid, Callback<> done);
};

}  // namespace Ostra
