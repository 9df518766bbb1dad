#include "animation/ClipPlayback.h"

#include <algorithm>

#include "objects/Objects.h"
#include "world/Log.h"
#include "world/World.h"

namespace Ostra {

namespace {

constexpr double kTolerance = 1e-6;  // tolerance, so that ten frames of 0.1 s are a second

}  // namespace

ClipPlayback::ClipPlayback(std::shared_ptr<AnimationClip> clip, double time)
    : clip_(std::move(clip)), time_(time), eventsUntil_(time > 0 ? time : -1), begun_(World::current().clock.frame()) {}

double ClipPlayback::frameTime() const {
  const FrameClock& clock = World::current().clock;
  return clock.frame() > begun_ ? clock.delta() : 0;
}

// A clip that is shorter than a millisecond doesn't repeat.
bool ClipPlayback::repeats() const { return clip_->loops && clip_->length >= 0.001f; }

float ClipPlayback::place() const {
  if (!repeats()) return static_cast<float>(std::min<double>(time_, clip_->length));
  return static_cast<float>(std::fmod(time_, clip_->length));
}

bool ClipPlayback::ended() const { return !clip_->loops && time_ + kTolerance >= clip_->length; }

std::vector<AnimationClip::Event> ClipPlayback::takeEvents() {
  const double from = std::exchange(eventsUntil_, time_ + kTolerance), to = eventsUntil_;
  if (clip_->events.empty()) return {};
  const auto roundAt = [&](double time) {
    return repeats() ? static_cast<int64_t>(std::max(0.0, time) / clip_->length) : 0;
  };
  std::vector<std::pair<double, const AnimationClip::Event*>> due;
  for (int64_t round = roundAt(from); round <= roundAt(to); ++round)
    for (const AnimationClip::Event& event : clip_->events) {
      // If the time of an event is beyond the end of the clip, the event is due at the end.
      const double at = static_cast<double>(round) * clip_->length + std::min(event.time, clip_->length);
      if (at > from && at <= to) due.emplace_back(at, &event);
    }
  std::sort(due.begin(), due.end());  // events at the same time keep the clip's order
  std::vector<AnimationClip::Event> events;
  for (const auto& [at, event] : due) events.push_back(*event);
  return events;
}

void ClipPlayback::callEvents(const Component& player, const std::vector<AnimationClip::Event>& events) {
  const Ref<Object> object = player.object();
  for (const AnimationClip::Event& event : events) {
    const int count = event.argument ? 1 : 0;
    bool heard = false;
    if (!object) return;
    for (const Ref<Component>& component : object->components<Component>()) {
      if (!component || !component->type().method(event.method, count)) continue;
      heard = true;
      try {
        component->callWith(event.method, {&event.argument, static_cast<size_t>(count)});
      } catch (...) {
        Log::currentException(fmt::format("The event {} of an animation of {}", event.method, pathOf(object)));
      }
    }
    if (!heard)
      Log::errorOnce("No component has a method for the event {} in an animation of {}", event.method, object->path());
  }
}

}  // namespace Ostra
