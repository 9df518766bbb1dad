#pragma once

#include "values/Json.h"

namespace Ostra {

// All that the player has, as JSON for whoever compares: it is the same for the same player, whatever way he came
// there. Who clears it is in state/PlayerRecord.h.
struct PlayerStores {
  static Json ToJson();
};

}  // namespace Ostra
