#include "world/FrameClock.h"

#include <algorithm>
#include <cmath>

#include "values/Error.h"

namespace Ostra {

FrameClock::FrameClock()
    : wallClock(
          [] { return std::chrono::time_point_cast<std::chrono::microseconds>(std::chrono::system_clock::now()); }),
      stopwatch(
          [] { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }) {}

void FrameClock::setTimeScale(float scale) {
  if (!(scale >= 0) || std::isinf(scale)) throw Error("The time scale can't be {}", scale);
  timeScale_ = scale;
}

void FrameClock::setFixedDelta(float seconds) {
  if (!(seconds > 0)) throw Error("The fixed step can't last {} s", seconds);
  fixedDelta_ = seconds;
  step_ = std::max(1.0, std::round(seconds * 1e6)) / 1e6;
}

void FrameClock::setConstantDelta(float seconds) {
  if (!(seconds >= 0)) throw Error("The constant length of game frames can't be {} s", seconds);
  constantDelta_ = seconds;
  pendingTime_ = 0;
  frameInterpolation_ = 1;
}

// Returns how many game frames to run before the next picture is drawn. If a slow device can't run enough frames, the
// game slows down.
int FrameClock::planFrames(double frameTime) {
  constexpr int kMost = 10;
  pendingTime_ += frameTime * timeScale_;
  // Rounds to the nearest number. If it rounded down, one picture could have no game frame, and the next picture two.
  const double due = std::round(pendingTime_ / constantDelta_);
  pendingTime_ = due > kMost ? 0 : pendingTime_ - due * constantDelta_;
  frameInterpolation_ = static_cast<float>(std::clamp(pendingTime_ / constantDelta_ + 0.5, 0.0, 1.0));
  return static_cast<int>(std::min<double>(due, kMost));
}

void FrameClock::beginFrame(double frameTime, double scaled) {
  ++frame_;
  unscaledSum_ += frameTime;
  scaledSum_ += scaled;
  frameDelta_ = static_cast<float>(scaled);
  unscaledDelta_ = static_cast<float>(frameTime);
  unscaledTime_ = static_cast<float>(unscaledSum_);
  time_ = static_cast<float>(scaledSum_);
  delta_ = frameDelta_;
}

bool FrameClock::beginFixedStep() {
  // The floating-point sum of many frames can be slightly less than that of the steps that they make.
  constexpr double kTolerance = 1e-6;
  if (timeScale_ == 0 || fixedSum_ + step_ > scaledSum_ + kTolerance) return false;
  fixedSum_ += step_;
  fixedTime_ = static_cast<float>(fixedSum_);
  delta_ = fixedDelta_.load();
  return true;
}

void FrameClock::endFixedSteps() { delta_ = frameDelta_; }

}  // namespace Ostra
