#pragma once

#include <memory>

#include "fight/Fight.h"
#include "raids/PlunderScene.h"

namespace Ostra {

class Cities;

// A random raid of a bot on another bot's city. The same number always gives the same raid.
struct RandomRaid {
  RandomRaid(Cities& cities, int32_t number);

  int32_t seed = 0;
  Json match;
  std::vector<Fight::Deployment> deployments;
  int32_t points = 0;     // points for tactics that the attacker has at the start
  bool isByHand = false;  // heroes cast their skills as when the player taps their cards

  static constexpr int32_t kLatest = 600;  // heroes join only before this step

  void begin(const std::function<void()>& step) const;  // also records the raid

  // Converts the recorded raid to text and back, as the service stores it for replays.
  static void reread();
};

}  // namespace Ostra
