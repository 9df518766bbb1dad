#pragma once

#include "../City.h"

namespace Ostra {

void askQuestion(City& city);  // selects a new question at random if none is open
// Adds a buff to the city: a row of the table Buff. `endTime` is in ms; 0: the buff never ends.
void giveBuff(City& city, std::string_view buffId, int64_t endTime);

}  // namespace Ostra
