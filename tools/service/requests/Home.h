#pragma once

#include "../City.h"

namespace Ostra {

// What is counted by the day begins anew when it is another one than the last time.
void beginDay(City& city);
JsonObject shownToOthers(City& city);

}  // namespace Ostra
