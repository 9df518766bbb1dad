#pragma once

#include "../City.h"

namespace Ostra {

void askQuestion(City& city);  // when the people have none open
void giveBuff(City& city, std::string_view buffId, int64_t endTime);  // of the table Buff, for the whole city

}  // namespace Ostra
