#pragma once

#include "../City.h"

namespace Ostra {

// Selects random rewards for the two answers to the player's next question, unless they are already selected. The
// client selects the question itself.
void askQuestion(City& city);
// Adds a buff to the city: a row of the table Buff. `endTime` is in ms; 0: the buff never ends.
void giveBuff(City& city, std::string_view buffId, int64_t endTime);

}  // namespace Ostra
