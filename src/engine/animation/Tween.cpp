#include "animation/Tween.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "objects/Objects.h"
#include "world/Global.h"
#include "world/Log.h"

namespace Ostra {

// --- Easings.

namespace ease {

float linear(float t) { return t; }
float inQuad(float t) { return t * t; }
float outQuad(float t) { return t * (2 - t); }
float inOutQuad(float t) { return t < 0.5f ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t); }
float outCubic(float t) { return 1 - (1 - t) * (1 - t) * (1 - t); }
float inBack(float t) { return t * t * (2.70158f * t - 1.70158f); }
float outBack(float t) { return 1 - inBack(1 - t); }

float outBounce(float t) {
  constexpr float kSteep = 7.5625f, kPart = 1 / 2.75f;
  struct BounceEasingArc {
    float until, middle, bottom;
  };
  for (const BounceEasingArc& bounce : {BounceEasingArc{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}})
    if (t < bounce.until * kPart)
      return kSteep * (t - bounce.middle * kPart) * (t - bounce.middle * kPart) + bounce.bottom;
  return kSteep * (t - 2.625f * kPart) * (t - 2.625f * kPart) + 0.984375f;
}

}  // namespace ease

// --- Running tweens.

struct TweenRun {
  Handle target;
  double seconds = 0;
  std::function<void(float)> apply;
  uint64_t begun = 0;  // the frame in which the tween started; it advances from the next frame on

  Easing easing = ease::linear;
  double delay = 0;
  bool unscaled = false;
  Callback<> done;

  double time = 0;
  bool running = true;
  bool paused = false;
};

namespace {

class Tweens : public CallbackReceiver {
public:
  Tweens() { World::current().at(Stage::Animation) += Callback<>(this, &Tweens::advance); }

  void begin(const std::shared_ptr<TweenRun>& run) {
    run->begun = World::current().clock.frame();
    run->time = 0;
    run->running = true;
    if (std::ranges::find(runs_, run) == runs_.end()) runs_.push_back(run);
  }

private:
  void advance() {
    // Tweens that are started during this loop wait for the next frame.
    const size_t count = runs_.size();
    for (size_t i = 0; i < count; ++i) {
      const std::shared_ptr<TweenRun> run = runs_[i];
      try {
        if (run->running) step(*run);
      } catch (...) {
        run->running = false;
        Log::currentException("A tween of " + pathOf(run->target));
      }
    }
    std::erase_if(runs_, [](const std::shared_ptr<TweenRun>& run) { return !run->running; });
  }

  static void step(TweenRun& run) {
    constexpr double kTolerance = 1e-6;  // tolerance, because frame times are rounded
    if (run.paused) return;
    const FrameClock& clock = World::current().clock;
    if (clock.frame() > run.begun) run.time += run.unscaled ? clock.unscaledDelta() : clock.delta();
    run.running = static_cast<bool>(run.target);
    const double time = run.time - run.delay;
    if (!run.running || time + kTolerance < 0) return;
    if (time + kTolerance < run.seconds)
      return run.apply(run.easing(static_cast<float>(std::max(0.0, time) / run.seconds)));
    run.apply(1);
    // The call above may have stopped the tween or destroyed its target.
    if (std::exchange(run.running, false) && run.target) run.done();
  }

  std::vector<std::shared_ptr<TweenRun>> runs_;
};

}  // namespace

Tween& Tween::ease(Easing easing) {
  run_->easing = easing;
  return *this;
}

Tween& Tween::after(float seconds) {
  run_->delay = seconds;
  return *this;
}

Tween& Tween::unscaled() {
  run_->unscaled = true;
  return *this;
}

Tween& Tween::then(Callback<> done) {
  run_->done = std::move(done);
  return *this;
}

bool Tween::running() const { return run_ && run_->running && run_->target; }

void Tween::stop() {
  if (run_) run_->running = false;
}

void Tween::pause(bool paused) {
  if (run_) run_->paused = paused;
}

void Tween::restart() {
  if (run_ && run_->target) service<Tweens>().begin(run_);
}

void Tween::sample(float part) {
  if (!run_ || !run_->target) return;
  run_->time = run_->delay + run_->seconds * part;
  run_->apply(run_->easing(part));
}

// --- The kinds of tweens.

Tween tween(Handle target, float seconds, std::function<void(float)> apply) {
  auto run = std::make_shared<TweenRun>();
  run->target = target;
  run->seconds = seconds;
  run->apply = std::move(apply);
  service<Tweens>().begin(run);
  return Tween(run);
}

namespace {

using Read = vec3 (Transform::*)() const;
using Write = void (Transform::*)(vec3);

Tween changeTo(Object& object, vec3 to, float seconds, Read read, Write write) {
  return tween(object, seconds, [=, object = Ref<Object>(object), from = std::optional<vec3>()](float part) mutable {
    Transform& transform = object->transform;
    if (!from) from = (transform.*read)();
    (transform.*write)(part == 1 ? to : glm::mix(*from, to, part));
  });
}

}  // namespace

Tween moveTo(Object& object, vec3 position, float seconds) {
  return changeTo(object, position, seconds, &Transform::position, &Transform::setPosition);
}

Tween moveLocallyTo(Object& object, vec3 position, float seconds) {
  return changeTo(object, position, seconds, &Transform::localPosition, &Transform::setLocalPosition);
}

Tween scaleTo(Object& object, vec3 scale, float seconds) {
  return changeTo(object, scale, seconds, &Transform::localScale, &Transform::setLocalScale);
}

Tween moveAlong(Object& object, std::vector<vec3> points, float seconds, Callback<int> reached) {
  if (points.empty()) throw Error("{} can't move: the list of points is empty", object.path());
  std::vector<float> ways = {0};  // distance along the path from the first point to each point
  for (size_t i = 1; i < points.size(); ++i) ways.push_back(ways.back() + glm::distance(points[i - 1], points[i]));
  return tween(object, seconds,
      [object = Ref<Object>(object), points = std::move(points), ways = std::move(ways), reached, told = size_t{0}](
          float part) mutable {
        const float way = std::clamp(part, 0.0f, 1.0f) * ways.back();
        const auto behind = static_cast<size_t>(std::upper_bound(ways.begin(), ways.end(), way) - ways.begin());
        vec3 position = points[behind - 1];
        if (behind < points.size())
          position = glm::mix(position, points[behind], (way - ways[behind - 1]) / (ways[behind] - ways[behind - 1]));
        object->transform.setPosition(position);
        while (told < behind && object) reached(static_cast<int>(told++));
      });
}

Tween shake(Object& object, vec3 strength, float seconds) {
  return tween(object, seconds, [=, object = Ref<Object>(object), before = vec3(0)](float part) mutable {
    constexpr float kSwings = 2.5f;  // with 3 swings in 0.2 s, all steps of 1/30 s would show the position at rest
    const vec3 now = strength * (1 - part) * std::sin(part * kSwings * glm::two_pi<float>());
    object->transform.setLocalPosition(object->transform.localPosition() + now - before);
    before = now;
  });
}

}  // namespace Ostra
