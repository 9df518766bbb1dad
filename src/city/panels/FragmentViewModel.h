#pragma once

#include <string>
#include <vector>

#include "values/Callback.h"
#include "viewmodels/Offer.h"

// What is made of fragments, ready to be shown.
namespace Ostra {

struct FragmentViewModel {
  // Those that the player has. `held` of `most` are there, and `level` is the quality of what they make.
  static std::vector<Offer> held();
  static int32_t num(const std::string& tid);  // how many there are
  static void make(const std::string& tid, Callback<> done);
};

}  // namespace Ostra
