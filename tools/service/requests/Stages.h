#pragma once

#include "../City.h"

// Progress in the modes whose opponents are in tables.
namespace Ostra {

bool hasPassed(City& city, std::string_view stage);  // `stage`: a row of any of these tables
void beginStagesOfWeek(City& city);

}  // namespace Ostra
