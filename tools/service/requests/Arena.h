#pragma once

#include "../City.h"
#include "../RankingLadder.h"

namespace Ostra {

RankingLadder arenaLadder(City& city);
// Call it when a hero leaves the city: removes the lineup for the drill if the hero is in it.
void quitDrill(City& city, int64_t hero);
// If a new drill has begun, adds the player to its ladder, and gives the prize of the player's last drill.
void beginDrill(City& city);

}  // namespace Ostra
