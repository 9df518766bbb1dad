#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <functional>
#include <string>

namespace Ostra {

using WallTime = std::chrono::sys_time<std::chrono::microseconds>;

// The clocks of a world, in seconds. They don't change within a frame and can be read from any thread.
class Clock {
public:
  float time() const { return time_; }             // multiplied by the time scale
  double exactTime() const { return scaledSum_; }  // time() without rounding, for the main thread: sums don't drift
  float unscaledTime() const { return unscaledTime_; }
  double exactUnscaledTime() const { return unscaledSum_; }
  float fixedTime() const { return fixedTime_; }  // the sum of all fixed steps
  float delta() const { return delta_; }          // inside a fixed step, the length of the step
  float unscaledDelta() const { return unscaledDelta_; }
  float fixedDelta() const { return fixedDelta_; }
  uint64_t frame() const { return frame_; }  // 0 before the first

  float timeScale() const { return timeScale_; }
  void setTimeScale(float scale);  // from the next frame on; throws if it is negative
  void setFixedDelta(float seconds);

  // From the next frame on, each frame of the game has exactly this length, so that the game runs alike at any speed. A
  // higher time scale or a low frame rate then causes more game frames per picture, not longer ones. 0: a game frame
  // lasts as long as the picture.
  void setEvenDelta(float seconds);
  bool isEven() const { return evenDelta_ > 0; }
  // Fraction of the way from the last frame but one to the last frame that the picture shows. Interpolating by it makes
  // movement look even.
  float sinceFrame() const { return sinceFrame_; }

  // The device's clocks. Tests replace them.
  std::function<WallTime()> wallClock;
  std::function<double()> stopwatch;  // seconds since any moment, for budgets within a frame
  std::string timeZone;               // for example "Asia/Shanghai"; empty: the device's time zone
  WallTime now() const { return wallClock(); }

private:
  friend class World;
  Clock();
  // Returns the number of game frames until the next picture. None: one frame in which the game stands still.
  int planFrames(double frameTime);
  void beginFrame(double frameTime, double scaled);
  bool beginFixedStep();  // false if no step is due
  void endFixedSteps();

  double scaledSum_ = 0, unscaledSum_ = 0, fixedSum_ = 0;
  double evenDelta_ = 0, owed_ = 0;  // time that isn't covered by frames yet; negative: the frames are ahead
  float frameDelta_ = 0, sinceFrame_ = 1;
  std::atomic<float> time_ = 0, unscaledTime_ = 0, fixedTime_ = 0, delta_ = 0, unscaledDelta_ = 0;
  double step_ = 0.02;  // Length of a fixed step, rounded to microseconds, so that many steps don't drift.
  std::atomic<float> fixedDelta_ = 0.02f, timeScale_ = 1;
  std::atomic<uint64_t> frame_ = 0;
};

}  // namespace Ostra
