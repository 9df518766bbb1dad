#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <functional>
#include <string>

namespace Ostra {

using WallTime = std::chrono::sys_time<std::chrono::microseconds>;

// The clocks of a world, in seconds. They stand still within a frame and may be read from any thread.
class Clock {
public:
  float time() const { return time_; }             // scaled: slowed, sped up or stopped by the time scale
  double exactTime() const { return scaledSum_; }  // the same unrounded, for the main thread: sums don't drift
  float unscaledTime() const { return unscaledTime_; }
  double exactUnscaledTime() const { return unscaledSum_; }
  float fixedTime() const { return fixedTime_; }  // the sum of all fixed steps
  float delta() const { return delta_; }          // inside a fixed step, the length of the step
  float unscaledDelta() const { return unscaledDelta_; }
  float fixedDelta() const { return fixedDelta_; }
  uint64_t frame() const { return frame_; }  // 0 before the first

  float timeScale() const { return timeScale_; }
  void setTimeScale(float scale);  // counts from the next frame on; refuses a negative one
  void setFixedDelta(float seconds);

  // From the next frame on all frames of the game last exactly so long, for what has to go on alike at any speed. A
  // higher time scale, or a slow picture, then makes more frames, not longer ones. 0: they last as long as they do.
  void setEvenDelta(float seconds);
  bool isEven() const { return evenDelta_ > 0; }
  // How much of the way from the last frame but one to the last the picture shows: so what moves does so evenly.
  float sinceFrame() const { return sinceFrame_; }

  // What the device's clocks say. Tests replace them.
  std::function<WallTime()> wallClock;
  std::function<double()> stopwatch;  // seconds since any moment: for budgets within a frame
  std::string timeZone;               // as in "Asia/Shanghai"; empty: that of the device
  WallTime now() const { return wallClock(); }

private:
  friend class World;
  Clock();
  int planFrames(double frameTime);  // how many until the next picture; none: one in which the game stands still
  void beginFrame(double frameTime, double scaled);
  bool beginFixedStep();  // false when none is due
  void endFixedSteps();

  double scaledSum_ = 0, unscaledSum_ = 0, fixedSum_ = 0;
  double evenDelta_ = 0, owed_ = 0;  // what has passed beyond the last even frame, or is still to come
  float frameDelta_ = 0, sinceFrame_ = 1;
  std::atomic<float> time_ = 0, unscaledTime_ = 0, fixedTime_ = 0, delta_ = 0, unscaledDelta_ = 0;
  double step_ = 0.02;  // the length of a fixed step to the microsecond, so that a long run of them doesn't drift
  std::atomic<float> fixedDelta_ = 0.02f, timeScale_ = 1;
  std::atomic<uint64_t> frame_ = 0;
};

}  // namespace Ostra
