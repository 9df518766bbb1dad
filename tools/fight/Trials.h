#pragma once

#include <string>
#include <vector>

#include "match/Stages.h"

namespace Ostra {

// A battle against the computer that can be tried as often as one likes: nobody hears of it, and nothing is paid.
struct Trial {
  const struct StageMode* mode = nullptr;
  std::string id;
  int32_t level = 0;    // of those who defend it
  bool isLent = false;  // none of the player's own fight there

  static std::vector<Trial> all();  // in the order of their tables

  struct Result {
    int32_t stars = 0;
    float seconds = 0;
  };
  // By the player's lineup. The same seed brings the same luck.
  Result fight(const std::function<void()>& step, int32_t seed) const;
};

}  // namespace Ostra
