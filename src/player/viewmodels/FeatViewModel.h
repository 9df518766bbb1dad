#pragma once

#include <memory>
#include <string>
#include <vector>

#include "values/Callback.h"
#include "viewmodels/Offer.h"

// Official ranks, their rewards, talents, laws and the questions of the people, as data for screens.
namespace Ostra {

struct FeatViewModel {
  // Returns the next official rank. `costs` has the fixed rewards for reaching it. If there is no higher rank, returns
  // the current one with an empty `tid`.
  static Offer rank();
  static bool isReady(const std::string& rank);
  static void rise(Callback<> done);  // promotes the player to the next rank if the requirements are met

  // Returns the rewards of which the player can choose one now, each with its first gain. Empty: there is no choice.
  static std::vector<CostLine> rewards();
  static void chooseReward(int32_t place, Callback<> done);  // `place`: position in rewards(), from 1

  static std::vector<Offer> talents();  // all talents and laws; `missing`: the reason why one can't be learnt now
  static void learn(const std::string& tid);
  static int32_t points();  // points for learning talents and laws

  static std::vector<Offer> laws();  // all laws, at the levels that the player has learnt
  static void useLaw(const std::string& tid);

  static std::vector<DisplayItem> answers();  // the possible answers to the current question, with their rewards
  static Offer question();
  static void answer(int32_t place, Callback<> done);  // `place`: position of the chosen answer in answers(), from 1
};

}  // namespace Ostra
