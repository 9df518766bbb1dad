#include "rules/JobTimes.h"

#include <algorithm>

#include "values/Geometry.h"

namespace Ostra::rules {

namespace {

using Seconds = std::chrono::duration<double>;

WallTime after(WallTime start, double seconds) {
  return start + std::chrono::duration_cast<WallTime::duration>(Seconds(seconds));
}

}  // namespace

void shorten(std::span<WorkshopJob> byStart, WallTime now, float rate) {
  const float left = 1 - rate;
  const WorkshopJob* before = nullptr;
  for (WorkshopJob& job : byStart) {
    const WallTime::duration length = job.finish - job.start;
    if (before) job.start = before->finish;
    if (job.isShortened) {
      if (before) job.finish = job.start + length;
    } else {
      job.finish = before ? after(job.start, static_cast<float>(job.seconds) * left) : sooner(job.finish, now, rate);
      job.isShortened = true;
    }
    before = &job;
  }
}

bool canShorten(std::span<const WorkshopJob> jobs, WallTime now) {
  return std::ranges::any_of(jobs, [&](const WorkshopJob& job) { return job.finish > now && !job.isShortened; });
}

WallTime sooner(WallTime end, WallTime now, float rate) {
  return after(now, Seconds(end - now).count() * static_cast<double>(1 - rate));
}

int32_t shortened(int32_t seconds, float rate) { return toInt(static_cast<float>(seconds) * (1 - rate)); }

int32_t secondsToOpen(int32_t seconds, const ChestSpeedUps& speedUps) {
  return shortened(shortened(shortened(seconds, speedUps.altar), speedUps.artefact), speedUps.bought);
}

int32_t secondsToFree(WallTime last, WallTime now, int32_t interval) {
  const int64_t passed = std::chrono::duration_cast<std::chrono::seconds>(now - last).count();
  return toInt(static_cast<double>(interval - passed));
}

}  // namespace Ostra::rules
