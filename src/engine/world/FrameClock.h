#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <functional>
#include <string>

namespace Ostra {

using WallTime = std::chrono::sys_time<std::chrono::microseconds>;

// The clocks of a world. Times and deltas are in seconds. Within a frame, only fixedTime(), delta() and the device's
// clocks change. Any thread may read now(), frame(), the time scale, the times and the deltas. The `exact` functions
// and everything else are for the main thread.
class FrameClock {
public:
  float time() const { return time_; }  // game time, which the time scale speeds up or slows down
  // time() in double precision, so that rounding errors don't add up.
  double exactTime() const { return scaledSum_; }
  float unscaledTime() const { return unscaledTime_; }
  double exactUnscaledTime() const { return unscaledSum_; }
  float fixedTime() const { return fixedTime_; }  // the sum of all fixed steps
  // Seconds of game time since the last frame; inside a fixed step, the length of the step.
  float delta() const { return delta_; }
  float unscaledDelta() const { return unscaledDelta_; }
  float fixedDelta() const { return fixedDelta_; }
  uint64_t frame() const { return frame_; }  // number of the current frame; 0 before the first frame

  float timeScale() const { return timeScale_; }
  // Takes effect with the next World::step(), but 0 stops the fixed steps at once. Throws if the scale is negative or
  // not finite.
  void setTimeScale(float scale);
  void setFixedDelta(float seconds);

  // Makes each game frame simulate the same number of seconds. So the game behaves in the same way on slow and fast
  // devices. 0: a game frame simulates the time since the previous frame.
  void setConstantDelta(float seconds);
  bool hasConstantDelta() const { return constantDelta_ > 0; }
  // Returns the position of the picture between the last two game frames. 0 is the earlier frame, 1 the later one. Use
  // it to interpolate positions, so that movement looks smooth.
  float frameInterpolation() const { return frameInterpolation_; }

  // The device's clocks. Tests replace them.
  std::function<WallTime()> wallClock;
  std::function<double()> stopwatch;  // seconds since an arbitrary moment; measures how long work takes
  std::string timeZone;               // for example "Asia/Shanghai"; empty: the device's time zone
  WallTime now() const { return wallClock(); }

private:
  friend class World;
  FrameClock();
  // Returns the number of game frames to run for the next picture. 0: run one frame in which the game time stands
  // still.
  int planFrames(double frameTime);
  void beginFrame(double frameTime, double scaled);
  bool beginFixedStep();  // false if no step is due, or if the time scale is 0
  void endFixedSteps();

  double scaledSum_ = 0, unscaledSum_ = 0, fixedSum_ = 0;
  // `pendingTime_` is the game time in seconds that still has to be simulated. Negative: more time was simulated than
  // has passed.
  double constantDelta_ = 0, pendingTime_ = 0;
  float frameDelta_ = 0, frameInterpolation_ = 1;
  std::atomic<float> time_ = 0, unscaledTime_ = 0, fixedTime_ = 0, delta_ = 0, unscaledDelta_ = 0;
  double step_ = 0.02;  // length of a fixed step, rounded to microseconds, so that many steps don't drift
  std::atomic<float> fixedDelta_ = 0.02f, timeScale_ = 1;
  std::atomic<uint64_t> frame_ = 0;
};

}  // namespace Ostra
