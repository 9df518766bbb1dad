#pragma once

#include "values/Json.h"

namespace Ostra {

// Writes all data of the player as JSON, so that tests can compare it. The JSON doesn't depend on the order in which
// the data was changed.
struct PlayerDataSnapshot {
  static Json ToJson();
};

}  // namespace Ostra
