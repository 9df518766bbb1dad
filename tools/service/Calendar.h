#pragma once

#include "world/Clock.h"

// When days and weeks change, by the clock and the place of the service.
namespace Ostra {

int64_t dayOf(WallTime time);   // another one from midnight on
int64_t weekOf(WallTime time);  // ... from Monday on
WallTime beginningOfWeek(int64_t week);

}  // namespace Ostra
