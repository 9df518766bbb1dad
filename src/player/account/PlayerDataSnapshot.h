#pragma once

#include "values/Json.h"

namespace Ostra {

// Writes the player's most important data as JSON, so that tests can compare it. Most of the JSON doesn't depend on the
// order in which entries were added.
struct PlayerDataSnapshot {
  static Json ToJson();
};

}  // namespace Ostra
