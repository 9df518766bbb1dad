#pragma once

#include <cstdint>

#include "world/FrameClock.h"

// Output of buildings that produce resources. Client and service compute it alike.
namespace Ostra::rules {

struct Producer {
  int32_t perHour = 0, capacity = 0;
};

// A period in which a building produces faster. Rate 0.5: 50 % more.
struct ProductionSpeedUp {
  WallTime start, end;
  float rate = 0;
};

// A bonus on an amount. If `set` isn't 0, it replaces the amount; otherwise the result is (value + add) * (1 + rate).
struct ResourceAmountModifier {
  float add = 0, rate = 0, set = 0;
};

int32_t applyModifier(float value, const ResourceAmountModifier& raise);

// Returns the amount in the building at `now`. At `since` it contained `stored`.
int32_t produced(const Producer& producer, int32_t stored, WallTime since, WallTime now,
    const ProductionSpeedUp& speedUp = {}, const ResourceAmountModifier& raise = {});
// Returns what a building produces in an hour. `speedUp`: rate of the speed-up that is running; 0: none.
int32_t hourlyOutput(int32_t perHour, float speedUp, const ResourceAmountModifier& raise);
// Returns the seconds until the building is full, without speed-ups; 0 if it produces nothing.
int32_t secondsToFull(const Producer& producer, int32_t stored);
// Returns the time from which production counts after an upgrade. It is `since` plus the length of the upgrade, because
// a building produces nothing while it is upgraded.
WallTime sinceAfterUpgrade(WallTime since, WallTime begun, WallTime ended);

}  // namespace Ostra::rules
