#pragma once

#include <memory>
#include <vector>

#include "animation/AnimationClip.h"
#include "objects/Component.h"

namespace Ostra {

// A clip that is playing. Its time() keeps increasing when the clip repeats or has ended.
class ClipPlayback {
public:
  ClipPlayback() = default;
  explicit ClipPlayback(std::shared_ptr<AnimationClip> clip, double time = 0);

  double frameTime() const;  // seconds since the last frame, in scaled time; 0 in the frame in which the clip started
  void advance(double seconds) { time_ += seconds; }

  const std::shared_ptr<AnimationClip>& clip() const { return clip_; }
  double time() const { return time_; }
  float place() const;  // position within the clip in seconds
  bool ended() const;

  std::vector<AnimationClip::Event> takeEvents();  // returns events that became due since the last call
  // Calls the events' methods on all components of the object that has the component `player`. The methods may do
  // anything, including destroying `player`.
  static void callEvents(const Component& player, const std::vector<AnimationClip::Event>& events);

private:
  bool repeats() const;

  std::shared_ptr<AnimationClip> clip_;
  double time_ = 0;
  // Time in seconds. takeEvents() has already returned the events up to this time, or playing began behind them.
  double eventsUntil_ = -1;
  uint64_t begun_ = 0;
};

}  // namespace Ostra
