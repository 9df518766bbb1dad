#pragma once

#include <string>
#include <vector>

#include "offers/Offer.h"
#include "state/BattleHandOvers.h"

namespace Ostra {

// Battles against the computer, as the map of the world shows them.
struct StageOffers {
  // In the order in which they are fought. `held` are the stars won there, `most` those that there are.
  static std::vector<Offer> of(BattleModeType mode);
  static void fight(BattleModeType mode, const std::string& stage);

  static bool hasPassed(const std::string& stage);
  static int32_t ownStrength();
};

}  // namespace Ostra
