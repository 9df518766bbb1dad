#pragma once

#include "../City.h"

namespace Ostra {

// If no question is open, selects the rewards of its two answers at random. The client selects the question itself.
void askQuestion(City& city);
// Adds a buff to the city: a row of the table Buff. `endTime` is in ms; 0: the buff never ends.
void giveBuff(City& city, std::string_view buffId, int64_t endTime);

}  // namespace Ostra
