#pragma once

#include "values/Callback.h"
#include "world/FrameClock.h"

namespace Ostra {

// The shield that protects a city from raids. It ends early if its owner attacks another player's city: in a raid, a
// revenge, a duel or an expedition.
struct Shield {
  static WallTime end();  // end of the loaded city's shield; in the past if the city has none
  // Calls `attack`, which attacks another player's city. If the attacker's shield is still running, first asks whether
  // the player gives it up. During a visit, the loaded city isn't the attacker's: pass the end that the visitor's own
  // shield had before.
  static void confirmAttack(const Callback<>& attack, WallTime end = Shield::end());
};

}  // namespace Ostra
