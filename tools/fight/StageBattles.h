#pragma once

#include <string>
#include <vector>

#include "match/Stages.h"

namespace Ostra {

// A battle against the computer that can be repeated without limit: it costs nothing, and isn't reported to the
// service.
struct StageBattle {
  const struct StageModeConfig* mode = nullptr;
  std::string id;
  int32_t level = 0;       // level of the defenders
  int32_t mostHeroes = 0;  // how many of the player's heroes may fight
  int32_t strength = 0;    // recommended combat power; 0: the stage recommends none
  bool isLent = false;     // the player fights only with soldiers or tactics that the stage lends

  // Returns the battles of all stages, except for those of the tutorial and of the reviewers' edition.
  static std::vector<StageBattle> all();

  struct Result {
    int32_t stars = 0;
    float seconds = 0;
  };
  // Plays the battle to its end. The same seed gives the same random numbers.
  Result fight(const std::function<void()>& step, int32_t seed) const;
};

}  // namespace Ostra
