#pragma once

#include "../City.h"
#include "../Ladder.h"

namespace Ostra {

Ladder arenaLadder(City& city);
void quitDrill(City& city, int64_t hero);  // who goes: its lineup isn't complete any more
void beginDrill(City& city);               // the week's, when the last one is over: with its prizes

}  // namespace Ostra
