#pragma once

#include "../City.h"

namespace Ostra {

// If the player has no unanswered question, selects random rewards for the two answers of a new one. The client selects
// the text of the question.
void askQuestion(City& city);
// Adds a buff to the city: a row of the table Buff. `endTime` is in ms; 0: the buff never ends.
void giveBuff(City& city, std::string_view buffId, int64_t endTime);

}  // namespace Ostra
