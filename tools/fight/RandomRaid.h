#pragma once

#include <memory>

#include "fight/Fight.h"
#include "raids/PlunderScene.h"

namespace Ostra {

class Cities;

// A random raid of one bot on another: the same number is always the same raid.
struct RandomRaid {
  RandomRaid(Cities& cities, int32_t number);

  int32_t seed = 0;
  Json match;
  std::vector<Fight::Drop> drops;
  int32_t points = 0;     // for tactics
  bool isByHand = false;  // heroes cast when the player wants it

  static constexpr int32_t kLatest = 600;  // step in which somebody comes

  void begin(const std::function<void()>& step) const;  // and records it

  // Replaces what was recorded by what its text says, as the service keeps it for those who watch.
  static void reread();
};

}  // namespace Ostra
