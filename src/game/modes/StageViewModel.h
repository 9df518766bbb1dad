#pragma once

#include <string>
#include <vector>

#include "state/BattleHooks.h"
#include "viewmodels/Offer.h"

namespace Ostra {

// Battles against the computer, as the map of the world shows them.
struct StageViewModel {
  // In the order in which they are fought. `held` are the stars won there, `most` those that there are.
  static std::vector<Offer> of(BattleModeType mode);
  static Offer next();                                               // of the campaign; without a `tid` when it is over
  static bool fight(BattleModeType mode, const std::string& stage);  // false: he stays where he is

  static std::string chest();  // which one of the campaign opens next, and when; empty: none is left

  static bool hasPassed(const std::string& stage);
  // An affair's gains wait until the player takes them.
  static bool hasPrize(const std::string& stage);
  static bool hasPrizes();  // any
  static void takePrize(const std::string& stage, Callback<> done);

  static std::vector<Offer> expedition();  // today's cities. The next one is to be fought for
  static int32_t ownStrength();
};

}  // namespace Ostra
