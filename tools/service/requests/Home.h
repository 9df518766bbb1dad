#pragma once

#include "../City.h"

namespace Ostra {

// If the last request was on another day, resets daily counters, and starts the day's battles, tasks and activities.
void beginDay(City& city);
JsonObject shownToOthers(City& city);  // the city without private data, such as payments

}  // namespace Ostra
