#pragma once

#include <memory>
#include <string>
#include <vector>

#include "values/Callback.h"
#include "viewmodels/Offer.h"

// Official ranks, their rewards, talents, laws and the questions of the people, as data for screens.
namespace Ostra {

struct FeatViewModel {
  static Offer rank();  // the next rank; `costs` are its rewards; empty `tid`: there is no higher rank
  static bool isReady(const std::string& rank);
  static void rise(Callback<> done);  // promotes the player to the next rank

  static std::vector<CostLine> rewards();  // the player can choose one of them now; empty: there is no choice
  static void chooseReward(int32_t place, Callback<> done);  // `place` counts from 1

  static std::vector<Offer> talents();  // talents and laws that the player can learn
  static void learn(const std::string& tid);
  static int32_t points();  // points for learning talents and laws

  static std::vector<Offer> laws();  // all laws, at the levels that the player has learnt
  static void useLaw(const std::string& tid);

  static std::vector<DisplayItem> answers();  // answers to the current question, with their rewards
  static Offer question();
  static void answer(int32_t place, Callback<> done);  // `place` counts from 1
};

}  // namespace Ostra
