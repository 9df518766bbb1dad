#pragma once

#include "values/Json.h"

namespace Ostra {

// All that the client holds of the player, in one place. To add a store, add a row to the table in PlayerStores.cpp.
struct PlayerStores {
  static void Clear();   // before another player's things are read: nothing of the one before stays
  static Json ToJson();  // the same for the same player, whatever way he came there: for whoever compares
};

}  // namespace Ostra
