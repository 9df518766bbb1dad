#pragma once

#include <string>
#include <vector>

#include "state/BattleHooks.h"
#include "viewmodels/Offer.h"

namespace Ostra {

// The battles against the computer, as the world map shows them.
struct StageViewModel {
  // Returns the stages in the order in which they are fought. In each offer, `held` is the number of stars won, and
  // `most` the maximum.
  static std::vector<Offer> of(BattleModeType mode);
  static Offer next();  // next stage of the campaign; empty `tid`: all are passed
  static bool fight(BattleModeType mode, const std::string& stage);  // false: the stage can't be fought now

  static std::string
  chest();  // text about the campaign's next chest and the stars that it needs; empty: no more chests

  static bool hasPassed(const std::string& stage);
  // The reward of an event's stage waits until the player takes it.
  static bool hasPrize(const std::string& stage);
  static bool hasPrizes();  // true: any stage has a reward
  static void takePrize(const std::string& stage, Callback<> done);

  static std::vector<Offer> expedition();  // today's cities; only the next one can be attacked
  static int32_t ownStrength();
};

}  // namespace Ostra
