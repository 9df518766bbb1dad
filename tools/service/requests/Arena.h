#pragma once

#include "../City.h"
#include "../Ladder.h"

namespace Ostra {

Ladder arenaLadder(City& city);
void beginDrill(City& city);  // the week's, when the last one is over: with its prizes

}  // namespace Ostra
