#pragma once

#include <memory>
#include <string>
#include <vector>

#include "values/Callback.h"
#include "viewmodels/Offer.h"

// What the player's feats bring him, ready to be shown: ranks with their rewards, talents, laws, and the questions of
// his people.
namespace Ostra {

struct FeatViewModel {
  static Offer rank();  // the next one; without a `tid` after the last. `costs`: what it brings
  static bool isReady(const std::string& rank);
  static void rise(Callback<> done);

  static std::vector<CostLine> rewards();  // one of them may be chosen now; none when all was
  static void chooseReward(int32_t place, Callback<> done);

  static std::vector<Offer> talents();  // and laws, to be learnt
  static void learn(const std::string& tid);
  static int32_t points();  // for them

  static std::vector<Offer> laws();  // that are known
  static void useLaw(const std::string& tid);

  static std::vector<DisplayItem> answers();  // to the present question, with what each brings
  static Offer question();
  static void answer(int32_t place, Callback<> done);  // from 1 on
};

}  // namespace Ostra
