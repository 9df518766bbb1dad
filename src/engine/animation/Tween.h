#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "objects/Object.h"
#include "values/Callback.h"

namespace Ostra {

// Determines how a tween speeds up and slows down. Converts the elapsed fraction of the duration (0 to 1) to the
// progress of the value: 0 is the start value, 1 the end value. In between, the progress may be below 0 or above 1.
using Easing = float (*)(float time);
namespace ease {
float linear(float time);
float inQuad(float time);
float outQuad(float time);
float inOutQuad(float time);
float outCubic(float time);
float inBack(float time);   // moves back a little first
float outBack(float time);  // overshoots and returns
float outBounce(float time);
}  // namespace ease

struct TweenRun;

// A running animation of a value. Its options can be chained:
//
//   scaleTo(panel, vec3(1), 0.3f).ease(ease::outBack).then([] { ... });
//
// It runs in scaled time, also while its target is inactive, and stops silently if the target is destroyed. It
// completes during a frame's animation stage, never within the call that starts it.
class Tween {
public:
  Tween() = default;
  explicit Tween(std::shared_ptr<TweenRun> run) : run_(std::move(run)) {}

  Tween& ease(Easing easing);  // default: linear
  Tween& after(float seconds);
  Tween& unscaled();             // also runs at time scale 0
  Tween& then(Callback<> done);  // called only if the tween completes

  bool running() const;
  void stop();  // keeps the current value
  void pause(bool paused = true);
  void restart();           // runs the tween from the start again, also after its end
  void sample(float part);  // jumps to this fraction of the duration

private:
  std::shared_ptr<TweenRun> run_;
};

// Calls `apply` each frame with the progress of the value, as the easing computes it. When the tween completes, the
// last call gets exactly 1.
Tween tween(Handle target, float seconds, std::function<void(float part)> apply);

// Positions are in world space, unless the name says "Locally". The first three tweens start from the value that the
// object has when their delay is over.
Tween moveTo(Object& object, vec3 position, float seconds);
Tween moveLocallyTo(Object& object, vec3 position, float seconds);
Tween scaleTo(Object& object, vec3 scale, float seconds);
// Moves along straight lines from the first point to the last at constant speed. Calls `reached` with the index of each
// point.
Tween moveAlong(Object& object, std::vector<vec3> points, float seconds, Callback<int> reached = {});
// A damped vibration of the local position. It is added to other movements of the object.
Tween shake(Object& object, vec3 strength, float seconds);

}  // namespace Ostra
