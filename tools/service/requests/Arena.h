#pragma once

#include "../City.h"
#include "../Ladder.h"

namespace Ostra {

Ladder arenaLadder(City& city);
// Call it when a hero leaves the city: removes the lineup for the drill if the hero is in it.
void quitDrill(City& city, int64_t hero);
void beginDrill(City& city);  // starts the drill of this week, and gives the prizes of the last one

}  // namespace Ostra
