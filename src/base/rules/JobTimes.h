#pragma once

#include <cstdint>
#include <span>

#include "world/Clock.h"

// Durations of jobs, drafts and chests, and pauses between free recruits.
namespace Ostra::rules {

struct Job {
  WallTime start, finish;
  int32_t seconds = 0;  // duration without speed-ups
  bool isShortened = false;
};

// Speeds up a queue of jobs: shortens the rest of the first job and the whole of each later one by `rate`, then moves
// them up. 0.5 halves a duration. Each job is shortened only once.
void shorten(std::span<Job> byStart, WallTime now, float rate);
// Returns the new end of a wait that a speed-up shortens; rate 0.5 halves the remaining time.
WallTime sooner(WallTime end, WallTime now, float rate);

// Returns the shorter duration of a draft or a chest; rate 0.5 halves it.
int32_t shortened(int32_t seconds, float rate);
// Returns the seconds until the next free recruit; 0 or less: it is free now.
int32_t secondsToFree(WallTime last, WallTime now, int32_t interval);
constexpr int32_t nextPrice(int32_t first, int32_t rise, int32_t taken) {  // each purchase of the day raises the price
  return first + rise * taken;
}

}  // namespace Ostra::rules
