#pragma once

#include "values/Json.h"

namespace Ostra {

// Writes all data of the player as JSON, so that tests can compare it. The same data gives the same text, in whatever
// order it was changed. state/PlayerDataReset.h clears the data.
struct PlayerDataExport {
  static Json ToJson();
};

}  // namespace Ostra
