#pragma once

#include <string>
#include <vector>

#include "state/BattleHooks.h"
#include "viewmodels/Offer.h"

namespace Ostra {

// The battles against the computer, as the world map shows them.
struct StageViewModel {
  // Returns the stages of this kind. In the offers of stages with stars, `held` is the number of stars that the player
  // has won, and `most` the maximum.
  static std::vector<Offer> of(BattleModeType mode);
  static Offer next();  // the next stage of the campaign; if `tid` is empty, the player has won all stages
  static bool fight(BattleModeType mode, const std::string& stage);  // false: the stage can't be fought now

  // Returns a text about the campaign's next chest and the stars that it needs; empty: there are no more chests.
  static std::string chest();

  static bool hasPassed(const std::string& stage);
  // Returns true if the player has won this stage of the military affairs, but hasn't received its reward yet.
  static bool hasPrize(const std::string& stage);
  static bool hasPrizes();  // true: the reward of any of these stages is waiting
  static void takePrize(const std::string& stage, Callback<> done);

  static std::vector<Offer> expedition();  // the cities of today's expedition; only the next one can be attacked
  // Returns the combat power of the player's heroes that may fight in stages of this kind.
  static int32_t ownStrength(BattleModeType mode);
};

}  // namespace Ostra
