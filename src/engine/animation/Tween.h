#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "objects/Object.h"
#include "values/Callback.h"

namespace Ostra {

// From 0 to 1, as the time does; on the way it may leave that range.
using Easing = float (*)(float time);
namespace ease {
float linear(float time);
float inQuad(float time);
float outQuad(float time);
float inOutQuad(float time);
float outCubic(float time);
float inBack(float time);   // takes a run-up
float outBack(float time);  // overshoots and comes back
float outBounce(float time);
}  // namespace ease

struct TweenRun;

// A change over time that was started, and what else is to be said of it:
//
//   scaleTo(panel, vec3(1), 0.3f).ease(ease::outBack).then([] { ... });
//
// It goes on by itself, in scaled time, also while its target is inactive, and ends silently when that is destroyed. It
// completes in a frame's animation, never inside the call that starts it.
class Tween {
public:
  Tween() = default;
  explicit Tween(std::shared_ptr<TweenRun> run) : run_(std::move(run)) {}

  Tween& ease(Easing easing);  // linear unless told
  Tween& after(float seconds);
  Tween& unscaled();             // goes on at time scale 0
  Tween& then(Callback<> done);  // only when it completes

  bool running() const;
  void stop();  // where it is
  void pause(bool paused = true);
  void restart();           // from the beginning, also after its end
  void sample(float part);  // shows how it is after so much of the time, and goes on from there if it runs

private:
  std::shared_ptr<TweenRun> run_;
};

// Calls `apply` each frame with the part of the way that is done; the last time with 1.
Tween tween(Handle target, float seconds, std::function<void(float part)> apply);

// From where it is when it begins. Positions are those of the world, unless the name says otherwise.
Tween moveTo(Object& object, vec3 position, float seconds);
Tween moveLocallyTo(Object& object, vec3 position, float seconds);
Tween scaleTo(Object& object, vec3 scale, float seconds);
// Straight from point to point, at one speed, beginning at the first. Tells the number of each point that it comes to.
Tween moveAlong(Object& object, std::vector<vec3> points, float seconds, Callback<int> reached = {});
// Swings to and fro ever less, and adds that to the steps that others make.
Tween shake(Object& object, vec3 strength, float seconds);

}  // namespace Ostra
