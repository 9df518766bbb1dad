#pragma once

#include "../City.h"

namespace Ostra {

// Resets daily counters if the last request was on another day.
void beginDay(City& city);
JsonObject shownToOthers(City& city);  // the city without private data, such as payments

}  // namespace Ostra
