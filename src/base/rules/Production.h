#pragma once

#include <cstdint>

#include "world/Clock.h"

// What a producing building makes. Client and service reckon it alike.
namespace Ostra::rules {

struct Producer {
  int32_t perHour = 0, capacity = 0;
};

// Between its two times a producer works faster: 0.5 is half as fast again.
struct SpeedUp {
  WallTime start, end;
  float rate = 0;
};

// What raises a result: a value that isn't 0 takes its place, else it grows by the sum and by the rate.
struct Raise {
  float add = 0, rate = 0, set = 0;
};

int32_t raised(float value, const Raise& raise);

// What it holds now, when it held `stored` at `since`.
int32_t produced(const Producer& producer, int32_t stored, WallTime since, WallTime now, const SpeedUp& speedUp = {},
    const Raise& raise = {});
// From holding so much until it is full, without speed-ups.
int32_t secondsToFull(const Producer& producer, int32_t stored);
// Nothing is produced during an upgrade: the time since the last collection moves on.
WallTime sinceAfterUpgrade(WallTime since, WallTime begun, WallTime ended);

}  // namespace Ostra::rules
