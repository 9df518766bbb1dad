#pragma once

#include <string>
#include <vector>

#include "values/Callback.h"
#include "viewmodels/Offer.h"

// Fragments, and the things that can be made of them, as data for screens.
namespace Ostra {

struct FragmentViewModel {
  // Returns the fragments that the player has. Offer::held is the number of fragments. Offer::most is the number that
  // the player needs to make the hero or item. Offer::level is the quality.
  static std::vector<Offer> held();
  static int32_t num(const std::string& tid);  // number of fragments that the player has
  static void make(const std::string& tid, Callback<> done);
};

}  // namespace Ostra
