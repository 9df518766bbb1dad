#pragma once

#include "../City.h"
#include "../RankingLadder.h"

namespace Ostra {

RankingLadder arenaLadder(City& city);
// Call it when a hero leaves the city: removes the lineup for the drill if the hero is in it.
void quitDrill(City& city, int64_t hero);
void beginDrill(City& city);  // starts this week's drill, and gives the prize of the player's last drill

}  // namespace Ostra
