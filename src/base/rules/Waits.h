#pragma once

#include <cstdint>
#include <span>

#include "world/Clock.h"

// How long things take that are made or come one after another.
namespace Ostra::rules {

constexpr int32_t kLongestQueue = 10;  // of jobs in a workshop, which does one after another

struct Job {
  WallTime start, finish;
  int32_t seconds = 0;  // what it takes by itself
  bool isShortened = false;
};

// A speed-up shortens what is left of the first job and all of the others, each once; they move up. 0.5 halves it.
void shorten(std::span<Job> byStart, WallTime now, float rate);
WallTime sooner(WallTime end, WallTime now, float rate);  // the same for a single wait

int32_t shortened(int32_t seconds, float rate);                            // of a draft, by its building
int32_t secondsToFree(WallTime last, WallTime now, int32_t interval);      // below 1: the next one is free
constexpr int32_t nextPrice(int32_t first, int32_t rise, int32_t taken) {  // rises with each that was taken today
  return first + rise * taken;
}

}  // namespace Ostra::rules
