#pragma once

#include <string>
#include <vector>

#include "values/Callback.h"
#include "viewmodels/Offer.h"

// Fragments, and the things that can be made of them, as data for screens.
namespace Ostra {

struct FragmentViewModel {
  // Fragments that the player has. `held` is their number, `most` the number that is needed, `level` the quality.
  static std::vector<Offer> held();
  static int32_t num(const std::string& tid);  // number of fragments that the player has
  static void make(const std::string& tid, Callback<> done);
};

}  // namespace Ostra
