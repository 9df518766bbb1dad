#pragma once

#include <memory>
#include <vector>

#include "animation/AnimationClip.h"
#include "objects/Component.h"

namespace Ostra {

// A clip that is playing. Its time keeps counting through repetitions and after the end.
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
  // Calls the events' methods on the components of the same object. The methods may do anything, including destroying
  // `player`.
  static void callEvents(const Component& player, const std::vector<AnimationClip::Event>& events);

private:
  bool repeats() const;

  std::shared_ptr<AnimationClip> clip_;
  double time_ = 0;
  double eventsUntil_ = -1;  // events up to this time were returned
  uint64_t begun_ = 0;
};

}  // namespace Ostra
