#pragma once

#include "BotPlayers.h"
#include "Store.h"

namespace Ostra {

// Who stands on which place, from 1. Where no player does, a bot does; a player begins at the end. Each ladder has a
// number.
class Ladder {
public:
  Ladder(Store& store, int64_t number) : store_(store), number_(number) {}

  int64_t placeOf(int64_t player);            // who has none enters at the end
  int64_t find(int64_t anybody) const;        // 0: he has no place
  int64_t at(int64_t place) const;            // 0: nobody
  void climb(int64_t player, int64_t place);  // and who stood there gets his. Nobody steps down by it

private:
  void put(int64_t place, int64_t player);

  Store& store_;
  const int64_t number_;
};

}  // namespace Ostra
