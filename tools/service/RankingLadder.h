#pragma once

#include "BotPlayers.h"
#include "ServiceDatabase.h"

namespace Ostra {

// A ranking in which players take the place of an opponent that they beat. Places count from 1. New players start at
// the end. Each bot has a place of its own, up to BotPlayers::kCount, and is on the ladder while no player has that
// place. `number` identifies the ladder in the database.
class RankingLadder {
public:
  RankingLadder(ServiceDatabase& database, int64_t number) : database_(database), number_(number) {}

  int64_t placeOf(int64_t player);            // adds the player at the end if they aren't on the ladder yet
  int64_t find(int64_t player) const;         // returns the place of a player or bot; 0: it isn't on the ladder
  int64_t at(int64_t place) const;            // returns the id of the player or bot; 0: the place is free
  // Gives the player this place, if it is better than their own. Another player in this place gets the old one;
  // a bot is replaced.
  void climb(int64_t player, int64_t place);

private:
  void put(int64_t place, int64_t player);

  ServiceDatabase& database_;
  const int64_t number_;
};

}  // namespace Ostra
