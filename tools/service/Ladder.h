#pragma once

#include "BotPlayers.h"
#include "Store.h"

namespace Ostra {

// A ranking in which players take the place of an opponent they beat. Places count from 1. New players start at the
// end, and bots fill the places without a player. `number` identifies the ladder in the store.
class Ladder {
public:
  Ladder(Store& store, int64_t number) : store_(store), number_(number) {}

  int64_t placeOf(int64_t player);            // a new player enters at the end
  int64_t find(int64_t player) const;         // player or bot; 0: not on the ladder
  int64_t at(int64_t place) const;            // player or bot; 0: free
  void climb(int64_t player, int64_t place);  // swaps places with the opponent there; ignored if `place` isn't better

private:
  void put(int64_t place, int64_t player);

  Store& store_;
  const int64_t number_;
};

}  // namespace Ostra
