#pragma once

#include <cstdint>
#include <span>

#include "world/FrameClock.h"

// Durations of jobs, drafts and chests, and pauses between free recruits.
namespace Ostra::rules {

struct WorkshopJob {
  WallTime start, finish;
  int32_t seconds = 0;  // duration without speed-ups
  bool isShortened = false;
};

// Speeds up a queue of jobs: shortens the rest of the first job and the whole of each later one, then moves them up.
// `rate` is the part that is saved: 0.25 leaves 75 %. Each job is shortened only once.
void shorten(std::span<WorkshopJob> byStart, WallTime now, float rate);
// Returns true if a speed-up ends a job earlier: one that is unfinished and that no speed-up has shortened yet.
bool canShorten(std::span<const WorkshopJob> jobs, WallTime now);
// Returns the new end of a wait after a speed-up. `rate` is the part of the remaining time that is saved.
WallTime sooner(WallTime end, WallTime now, float rate);

// Returns the reduced duration of a draft or a chest. `rate` is the part that is saved: 0.25 leaves 75 %.
int32_t shortened(int32_t seconds, float rate);

struct ChestSpeedUps {  // the parts of the time that are saved
  float altar = 0;      // by the level of the altar
  float artefact = 0;
  float bought = 0;  // by the speed-up that is running
};
// Returns the seconds in which the altar opens a chest. `seconds` is the duration without speed-ups.
int32_t secondsToOpen(int32_t seconds, const ChestSpeedUps& speedUps);

// Returns the seconds until the next free recruit; 0 or less: it is free now.
int32_t secondsToFree(WallTime last, WallTime now, int32_t interval);
constexpr int32_t nextPrice(int32_t first, int32_t rise, int32_t taken) {  // each purchase of the day raises the price
  return first + rise * taken;
}

}  // namespace Ostra::rules
