#pragma once

#include "../City.h"

namespace Ostra {

void askQuestion(City& city);  // draws a new question if none is open
// Starts a buff for the whole city: a row of the table Buff. `endTime` is in ms; 0: it never ends.
void giveBuff(City& city, std::string_view buffId, int64_t endTime);

}  // namespace Ostra
