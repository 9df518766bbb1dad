#pragma once

#include <date/tz.h>

#include "world/World.h"

namespace Ostra {

// Returns the device's local time.
inline date::local_time<std::chrono::microseconds> localNow() {
  const FrameClock& clock = World::current().clock;
  return (clock.timeZone.empty() ? date::current_zone() : date::locate_zone(clock.timeZone))->to_local(clock.now());
}

}  // namespace Ostra
